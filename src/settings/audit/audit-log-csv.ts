import { auditEntryText } from './audit-entry-text.ts'
import type { AuditRow } from './audit-row.ts'

const HEADER = 'time_utc,kind,by,by_id,for,target,target_id,what,detail'
const LINE_END = '\r\n'

/** The log as a file for spreadsheets. */
export function auditLogCsv(rows: readonly AuditRow[]): string {
  const lines = rows.map(row =>
    [
      new Date(row.at).toISOString(),
      row.kind,
      row.by,
      row.byId,
      row.forName,
      row.targetName,
      row.targetId,
      auditEntryText(row),
      row.detail && JSON.stringify(row.detail),
    ]
      .map(cell)
      .join(','),
  )
  return [HEADER, ...lines, ''].join(LINE_END)
}

function cell(text = ''): string {
  // A spreadsheet would take it for a formula.
  const safe = /^[=+\-@\t\r]/.test(text) ? `'${text}` : text
  return /[",\r\n]/.test(safe) ? `"${safe.replaceAll('"', '""')}"` : safe
}
