import { z } from '#core/zod.ts'
import { dateTime, filledText, id, textUpTo, trimmedText } from '../fields.ts'

export const Folder = trimmedText(1000).describe('The full path of a folder on the computer, such as `/Users/ann/code`')
/** The desktop app's own id for its install. */
export const DeviceId = filledText(200)
export const CallKind = z.enum(['run', 'read', 'write'])

/** One install of the desktop app. */
export type Computer = z.output<typeof Computer>
export const Computer = z.object({
  id: z.string().describe('The desktop app’s own id for this install'),
  ownerId: z.string(),
  name: textUpTo(200).describe('What the person calls it, such as “Ann’s laptop”'),
  folders: z.array(Folder).describe('The folders threads may use without asking'),
  projects: z.array(z.string()).describe('The projects whose threads run here when this person asks for them'),
  seenAt: dateTime.describe('When the app last said it was here'),
  createdAt: dateTime,
  updatedAt: dateTime,
})

export type Here = z.output<typeof Here>
export const Here = z.object({
  ...Computer.shape,
  online: z.boolean().describe('True when the app was heard from within the last 45 seconds'),
})

export type Outcome = z.output<typeof Outcome>
export const Outcome = z.object({
  stdout: z.string().optional(),
  stderr: z.string().optional(),
  exitCode: z.int().optional(),
  content: z.string().optional().describe('The file that was read'),
  written: z.boolean().optional().describe('The file was written'),
  error: z.string().optional().describe('Set when the computer couldn’t do it, such as a path outside the folders'),
})

export type Call = z.output<typeof Call>
export const Call = z.object({
  id: z.string(),
  deviceId: DeviceId.optional().describe('The computer this call is directed to'),
  sessionId: id
    .optional()
    .describe('The thread session that asked for this call, so stopping it can cancel running commands'),
  kind: CallKind,
  folder: Folder.describe('The folder the call works in'),
  /** What `run` runs. */
  command: z.string().optional(),
  /** The file that `read` and `write` are about. */
  path: z.string().optional(),
  /** What `write` writes. */
  content: z.string().optional(),
  /** How long `run` may take. */
  timeoutMs: z.int().positive().optional(),
  state: z.enum(['waiting', 'taken', 'done']),
  outcome: Outcome.optional(),
  createdAt: dateTime,
  updatedAt: dateTime,
})

export const Waiting = z.object({
  folders: z.array(Folder).describe('The folders the app may work in'),
  calls: z.array(Call),
})

export const Called = z.object({ ownerId: z.string(), deviceId: DeviceId.optional(), call: Call })

export const Cancelled = z.object({
  ownerId: z.string(),
  deviceId: DeviceId.optional(),
  ids: z.array(z.string()).describe('The cancelled calls'),
})
