import { z } from '#core/zod.ts'

const shortcut = z.string()
const model = z.string().nullable()
const effort = z.enum(['low', 'medium', 'high']).nullable()

/** The person's preferences on this computer. A saved value without the members that have no default is refused. */
export const settingsSchema = z.object({
  openAtLogin: z.boolean(),
  closeToTray: z.boolean(),
  notifications: z.boolean(),
  notificationText: z.boolean().default(true),
  muteShortcut: shortcut,
  deafenShortcut: shortcut,
  disconnectShortcut: shortcut.default('CommandOrControl+Shift+E'),
  cameraShortcut: shortcut.default(''),
  pushToTalkShortcut: shortcut.default(''),
  pushToMuteShortcut: shortcut.default(''),
  inputMode: z.enum(['voice', 'push-to-talk']).default('voice'),
  /** Milliseconds. */
  pushToTalkDelay: z.number().min(0).max(2000).default(200),
  autoSensitivity: z.boolean().default(true),
  sensitivity: z.number().min(-100).max(0).default(-50),
  noiseSuppression: z.boolean().default(true),
  enhancedNoise: z.boolean().default(true),
  echoCancellation: z.boolean().default(true),
  autoGainControl: z.boolean().default(true),
  soundEffects: z.boolean().default(true),
  soundVolume: z.number().min(0).max(100).default(60),
  /** By the id of the person. */
  userVolumes: z.record(z.string(), z.number().min(0).max(2)).default({}),
  userMutes: z.array(z.string()).default([]),
  inputDevice: z.string().default(''),
  outputDevice: z.string().default(''),
  showMembers: z.boolean().default(true),
  foldedCategories: z.array(z.string()).default([]),
  discordActivity: z.boolean().default(true),
  discordInvite: z.boolean().default(false),
  reduceMotion: z.boolean().default(false),
  theme: z.enum(['system', 'light', 'dark']).default('system'),
  updateChannel: z.enum(['release', 'latest']).default('release'),
  drafts: z.record(z.string(), z.string()).default({}),
  panelWidths: z.record(z.string(), z.number()).default({}),
  hiddenModels: z.array(z.string()).default([]),
  projectDefaults: z
    .object({
      coordinator: model,
      threads: model,
      effort: z.object({ coordinator: effort, threads: effort }),
      alwaysPr: z.boolean(),
    })
    .default({ coordinator: null, threads: null, effort: { coordinator: null, threads: null }, alwaysPr: false }),
})

export type Settings = z.output<typeof settingsSchema>

export const initialSettings: Settings = settingsSchema.parse({
  openAtLogin: false,
  closeToTray: true,
  notifications: true,
  muteShortcut: 'CommandOrControl+Shift+M',
  deafenShortcut: 'CommandOrControl+Shift+D',
})
