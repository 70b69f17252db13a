import { useState } from 'react'
import { defaultToaster } from '#kit/overlays/toast/toaster.ts'
import { LoadFailed } from '#design/states/load-failed.tsx'
import { serverRecords } from '#modules/server/records.ts'
import { toastFailure } from '#src/backend/backend.ts'
import { settleCommand } from '#src/backend/modules/settle-command.ts'
import { useBusy } from '#src/forms/use-busy.ts'
import { saveBlob } from '#src/lib/save-blob.ts'
import { useRecords } from '#src/records/records-binding.tsx'
import { auditLogCsv } from './audit-log-csv.ts'
import { type AuditFilter, AuditLogSetting } from './audit-log-setting.tsx'
import { toAuditRow } from './audit-row.ts'
import { useAuditLog } from './use-audit-log.ts'

export function AuditLogPanel({ serverId }: { readonly serverId: string }) {
  const [kind, setKind] = useState<AuditFilter>('all')
  const filter = kind === 'all' ? {} : { kind }
  const { entries, error, refresh, loadOlder } = useAuditLog(serverId, filter)
  const { exportAuditLog } = useRecords(serverRecords).commands
  const [isExporting, download] = useBusy(async (from: string, to: string) => {
    const days = { since: `${from}T00:00:00.000Z`, until: `${to}T23:59:59.999Z` }
    const running = settleCommand(exportAuditLog({ id: serverId, ...days, ...filter }, { direct: true }))
    const log = await toastFailure(running, "Couldn't export the log.")
    if (!log) return
    const csv = auditLogCsv(log.items.map(toAuditRow))
    // Without the first character Excel reads names like Jörg in another encoding.
    saveBlob(new Blob(['\uFEFF', csv], { type: 'text/csv;charset=utf-8' }), `audit-log-${from}-to-${to}.csv`)
    if (log.truncated)
      defaultToaster.warning('Only the newest rows are in the file. Pick fewer days to get the others.')
  })
  if (!entries && error) return <LoadFailed what="the audit log" onRetry={() => void refresh()} />
  return (
    <AuditLogSetting
      rows={entries?.map(toAuditRow)}
      kind={kind}
      onKind={setKind}
      onOlder={loadOlder}
      onExport={(from, to) => void download(from, to)}
      exporting={isExporting}
    />
  )
}
