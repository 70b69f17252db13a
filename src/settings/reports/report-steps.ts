import { memberRecords } from '#modules/member/records.ts'
import { messageRecords } from '#modules/message/records.ts'
import { moderationRecords } from '#modules/moderation/records.ts'
import { settleCommand } from '#src/backend/modules/settle-command.ts'
import type { RecordsCache } from '#src/records/records-cache.ts'
import type { ReportAction, ReportRow } from './reports-setting.tsx'

const direct = { direct: true } as const
const TIMEOUT_MINUTES = 60

/** Does what was decided and marks the report as handled. After a failure the report stays open. */
export async function handleReport(records: RecordsCache, serverId: string, report: ReportRow, action: ReportAction) {
  const { id: reportId, target, messageId, reason } = report
  const members = records.recordsOf(memberRecords).commands
  const membership = { serverId, memberId: target.id }
  if (action === 'deleted' && messageId !== undefined)
    await settleCommand(records.recordsOf(messageRecords).commands.remove({ id: messageId }, direct))
  if (action === 'timed_out') await settleCommand(members.timeout({ ...membership, minutes: TIMEOUT_MINUTES }, direct))
  if (action === 'kicked') await settleCommand(members.remove(membership, direct))
  if (action === 'banned') await settleCommand(members.ban({ ...membership, reason: `Reported: ${reason}` }, direct))
  const { resolveReport } = records.recordsOf(moderationRecords).commands
  await settleCommand(resolveReport({ serverId, reportId, action }, direct))
}
