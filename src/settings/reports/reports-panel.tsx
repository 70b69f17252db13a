import { LoadFailed } from '#design/states/load-failed.tsx'
import type { Report } from '#modules/moderation/data.ts'
import { moderationRecords } from '#modules/moderation/records.ts'
import { toastFailure } from '#src/backend/backend.ts'
import { useNativeView } from '#src/backend/modules/native-view.ts'
import { useNames } from '#src/places/directory/use-names.ts'
import type { ServerRelation } from '#src/places/directory/use-server-view.ts'
import { useRecordsCache } from '#src/records/records-binding.tsx'
import { handleReport } from './report-steps.ts'
import { type ReportRow, ReportsSetting } from './reports-setting.tsx'

type ReportsPanelProps = {
  readonly serverId: string
  readonly can: (right: ServerRelation) => boolean
}

export function ReportsPanel({ serverId, can }: ReportsPanelProps) {
  const records = useRecordsCache()
  const { data, error, refresh } = useNativeView(moderationRecords, 'listReports', { serverId, state: 'open' })
  // The reported person may have left.
  const nameOf = useNames(data?.items.flatMap(({ by, targetUser }) => [by, targetUser]) ?? [])
  if (!data && error) return <LoadFailed what="the reports" onRetry={() => void refresh()} />
  return (
    <ReportsSetting
      rows={data?.items.map(report => toReportRow(report, nameOf))}
      can={can}
      onStep={(row, action) => toastFailure(handleReport(records, serverId, row, action))}
    />
  )
}

/** Only the author of a reported message comes with their name. */
function toReportRow(report: Report, nameOf: (id: string) => string): ReportRow {
  const { id, createdAt, reason, note, by, targetUser, messageId, snapshot } = report
  return {
    id,
    at: Date.parse(createdAt),
    reason,
    note,
    reporter: { id: by, name: nameOf(by) },
    target: { id: targetUser, name: snapshot?.authorName ?? nameOf(targetUser) },
    messageId,
    snapshot,
  }
}
