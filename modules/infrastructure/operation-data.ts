import { z } from '#core/zod.ts'
import { filledText, id } from '../fields.ts'
import { fingerprint, nodeId, time } from './fields.ts'

export const operationId = filledText(200)
export const instanceId = z.string().check(z.maxLength(100), z.regex(/^[A-Za-z0-9_-]+$/))

export const OperationEffect = z.enum(['read', 'write'])
export const OperationOutcome = z.enum([
  'proposed',
  'pending',
  'accepted',
  'returned',
  'conflict',
  'unavailable',
  'unknown',
  'failed',
])
export const FinalOutcome = OperationOutcome.exclude(['proposed', 'pending'])
export const Verification = z.enum(['unverified', 'verified', 'not-applicable'])
export const WorkflowState = z.enum([
  'queued',
  'running',
  'paused',
  'errored',
  'terminated',
  'complete',
  'waitingForPause',
  'waiting',
  'rollingBack',
])
export const WorkflowReference = z.enum(['submitted', 'returned'])

/** One of a resource's recent operations, as its screen shows it. */
export const OperationReceipt = z.strictObject({
  id: filledText(200),
  operationId,
  outcome: OperationOutcome,
  verification: Verification,
  at: time,
  progress: z.strictObject({ status: WorkflowState, checkedAt: time }).optional(),
  reconciliation: z.enum(['unsupported', 'not-checked', 'unavailable', 'observed']),
  reference: WorkflowReference.optional(),
  workflowInstanceId: instanceId.optional(),
})

/** What is kept of an operation for good. */
export type OperationAudit = z.output<typeof OperationAudit>
export const OperationAudit = z.object({
  id,
  placeId: id,
  nodeId,
  by: id,
  operationId,
  version: fingerprint.describe('The operation’s version'),
  effect: OperationEffect,
  bindingFingerprint: fingerprint,
  outcome: OperationOutcome,
  verification: Verification,
  createdAt: time,
  proposedAt: time.optional(),
  expiresAt: time.optional(),
  startedAt: time.optional(),
  finishedAt: time.optional(),
  graphFingerprint: fingerprint.optional(),
  approvalProof: fingerprint.optional(),
  proposalFingerprint: fingerprint.optional(),
  completionProof: fingerprint.optional(),
  workflowInstanceId: instanceId.optional(),
  workflowReference: WorkflowReference.optional(),
  workflowStatus: WorkflowState.optional(),
  workflowCheckedAt: time.optional(),
})
