import { z } from '#core/zod.ts'

/** The voice call of the main window. */
export const voiceSchema = z.object({ channel: z.string(), muted: z.boolean(), deafened: z.boolean() }).nullable()

/** What the person is doing, as far as others may see it. */
export const activitySchema = z
  .object({
    kind: z.enum(['text', 'voice', 'project', 'forum', 'dm', 'home']),
    server: z.string().optional(),
    channel: z.string().optional(),
    icon: z.string().optional(),
    serverId: z.string().optional(),
    /** Milliseconds since 1970. */
    since: z.number(),
  })
  .nullable()

/** Somebody calls in a direct chat. */
export const ringSchema = z.object({
  chatId: z.string(),
  /** Milliseconds since 1970. */
  at: z.number(),
  /** Who calls. */
  name: z.string(),
})
export type Ring = z.output<typeof ringSchema>

/** The live state around the pages; every start begins with the initial one. */
export const shellStateSchema = z.object({
  canGoBack: z.boolean(),
  canGoForward: z.boolean(),
  unread: z.number(),
  voice: voiceSchema,
  /** The calls that the person hasn't answered yet. */
  rings: z.array(ringSchema).default([]),
  activity: activitySchema,
  /** The page's route. */
  path: z.string(),
  /** Where the main process wants the page to go; the page clears it when it is there. */
  link: z.string().nullable(),
  /** The version, or the page bundle, that is ready to install. */
  update: z.string().nullable(),
  updateStatus: z
    .object({
      phase: z.enum(['checking', 'downloading', 'ready', 'error', 'manual']),
      kind: z.enum(['restart', 'reload']).optional(),
      percent: z.number().optional(),
      message: z.string().optional(),
    })
    .nullable(),
  fullscreen: z.boolean(),
})

export type ShellState = z.output<typeof shellStateSchema>

export const initialShellState: ShellState = {
  canGoBack: false,
  canGoForward: false,
  unread: 0,
  voice: null,
  rings: [],
  activity: null,
  path: '/',
  link: null,
  update: null,
  updateStatus: null,
  fullscreen: false,
}
