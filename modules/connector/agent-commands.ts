import type { CommandSpec } from '#core/contract.ts'
import { safeRecord, z } from '#core/zod.ts'
import { filledText, id } from '../fields.ts'
import { offeredAs } from '../offered.ts'
import { AgentCard, AgentTask, webAddress } from './data.ts'
import { noAgentAnswer, noTask } from './refusals.ts'

const timeoutMs = z.int().check(z.gte(100), z.lte(60_000)).optional()
const historyLength = z.int().check(z.gte(0), z.lte(100)).optional().describe('How much of the history comes back')

/** What is said to external agents. */
export const agentCommands = {
  discoverAgent: {
    ...offeredAs('Discovered an external agent', 'Discovering an external agent'),
    description: 'Fetch an external agent’s card from "/.well-known/agent-card.json" under its address.',
    effect: 'read',
    input: z.object({ placeId: id, url: webAddress, timeoutMs }),
    output: AgentCard,
    errors: noAgentAnswer,
    capability: 'connector.read',
    example: { placeId: 'server:s-1', url: 'https://agent.example.com' },
  },
  delegateTask: {
    ...offeredAs('Delegated a task to an external agent', 'Delegating a task to an external agent'),
    description: 'Send an external agent a task, or a message that follows up in a task or conversation.',
    consequence: 'Sends this to another agent',
    effect: 'write',
    input: z.object({
      id,
      text: filledText(32_000),
      taskId: id.optional(),
      contextId: id.optional(),
      metadata: safeRecord(z.string(), z.unknown()).optional(),
      blocking: z.boolean().default(true).describe('Wait for the agent’s answer'),
      historyLength,
      timeoutMs,
    }),
    output: AgentTask,
    errors: noTask,
    capability: 'connector.write',
    emits: ['delegated'],
    example: { id: 'connector-1', text: 'Find cheaper paper for the flyers' },
  },
  getTask: {
    ...offeredAs('Checked an external agent task', 'Checking an external agent task'),
    description: 'Read the state, artifacts and history of a task that was given to an external agent.',
    effect: 'read',
    input: z.object({ id, taskId: id, historyLength, timeoutMs }),
    output: AgentTask,
    errors: noTask,
    capability: 'connector.read',
    example: { id: 'connector-1', taskId: 'task-1' },
  },
  cancelTask: {
    ...offeredAs('Canceled an external agent task', 'Canceling an external agent task'),
    description: 'Cancel a task that an external agent still runs.',
    consequence: 'Cancels this task',
    effect: 'write',
    input: z.object({ id, taskId: id, timeoutMs }),
    output: AgentTask,
    errors: {
      ...noTask,
      NOT_CANCELABLE: { status: 409, message: 'The external agent task can no longer be canceled' },
    },
    capability: 'connector.write',
    emits: ['delegated'],
    example: { id: 'connector-1', taskId: 'task-1' },
  },
} as const satisfies Record<string, CommandSpec>
