import { z } from '#core/zod.ts'
import { fingerprint, nodeId, time } from '#modules/infrastructure/fields.ts'
import { OperationReceipt } from '#modules/infrastructure/operation-data.ts'

export type OperationHistoryRecord = z.output<typeof operationHistoryRecord>
const operationHistoryRecord = OperationReceipt.omit({ workflowInstanceId: true })

/** What was run lately against one resource. */
export type OperationHistoryResult = z.output<typeof operationHistoryResult>
export const operationHistoryResult = z.strictObject({
  nodeId,
  binding: fingerprint,
  checkedAt: time,
  records: z.array(operationHistoryRecord).max(10),
  more: z.boolean(),
})
