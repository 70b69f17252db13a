import type { CommandSpec } from '#core/contract.ts'
import { z } from '#core/zod.ts'
import { filledText, id } from '../fields.ts'
import { fingerprint, nodeId, pastTime, time } from './fields.ts'
import * as data from './operation-data.ts'
import { examples, invalid, keptReads, keptWrites, notFound, scopeDenied } from './parts.ts'

const { instanceId, operationId } = data

const onNode = { placeId: id, nodeId }
const proposal = filledText(300).describe('Good for one start, within 5 minutes')
const longReceiptId = filledText(300)
const receiptId = filledText(200)
const Recorded = z.object({ recorded: z.literal(true) })

const { place, node } = examples
const operation = { operationId: 'd1.create', version: examples.fingerprint, bindingFingerprint: examples.fingerprint }

/** What is done to the provider's resources, from the proposal to the receipt. */
export const operationCommands = {
  previewOperation: {
    ...keptWrites,
    description: 'Propose an operation for approval, bound to its input, its resource and the design as they are.',
    input: z.object({
      ...onNode,
      operationId,
      version: fingerprint,
      bindingFingerprint: fingerprint,
      fingerprint,
      graphFingerprint: fingerprint,
    }),
    output: z.object({ proposal, expiresAt: time }),
    errors: invalid,
    example: {
      ...node,
      ...operation,
      fingerprint: examples.fingerprint,
      graphFingerprint: examples.fingerprint,
    },
  },
  startOperation: {
    ...keptWrites,
    description: 'Open an operation’s receipt, and use its approval up.',
    input: z.object({
      ...onNode,
      operationId,
      version: fingerprint,
      effect: data.OperationEffect,
      bindingFingerprint: fingerprint,
      approval: z.strictObject({ token: proposal, fingerprint, graphFingerprint: fingerprint }).optional(),
    }),
    output: z.object({ receiptId: id }),
    errors: { ...notFound, ...invalid },
    example: { ...node, ...operation, effect: 'read' },
  },
  finishOperation: {
    ...keptWrites,
    description: 'Complete a pending receipt. Its id is followed by a full stop and the proof.',
    input: z.object({
      placeId: id,
      receiptId: longReceiptId,
      outcome: data.FinalOutcome,
      verification: data.Verification,
    }),
    output: Recorded,
    errors: { ...invalid, ...scopeDenied },
    emits: ['operationFinished'],
    example: { ...place, receiptId: 'receipt-1.proof', outcome: 'accepted', verification: 'verified' },
  },
  recordOperationReference: {
    ...keptWrites,
    description: 'Note the workflow that carries an operation out.',
    input: z.object({ placeId: id, receiptId: longReceiptId, instanceId, source: data.WorkflowReference }),
    output: Recorded,
    errors: scopeDenied,
    example: { ...place, receiptId: 'receipt-1.proof', instanceId: 'run-1', source: 'submitted' },
  },
  recordOperationObservation: {
    ...keptWrites,
    description: 'Note how far that workflow was seen to be.',
    input: z.object({
      ...onNode,
      bindingFingerprint: fingerprint,
      receiptId,
      instanceId,
      status: data.WorkflowState,
      checkedAt: pastTime,
    }),
    output: Recorded,
    errors: scopeDenied,
    example: {
      ...node,
      bindingFingerprint: examples.fingerprint,
      receiptId: 'receipt-1',
      instanceId: 'run-1',
      status: 'running',
      checkedAt: examples.time,
    },
  },
  operationReceipts: {
    ...keptReads,
    description: 'Read a resource’s last operations, or one of them.',
    input: z.object({ ...onNode, bindingFingerprint: fingerprint, receiptId: receiptId.optional() }),
    output: z.object({
      records: z.array(data.OperationReceipt).max(10),
      more: z.boolean().describe('Whether there are older ones'),
    }),
    errors: notFound,
    example: { ...node, bindingFingerprint: examples.fingerprint },
  },
} as const satisfies Record<string, CommandSpec>
