import { z } from '#core/zod.ts'

export const flagKeys = ['changes', 'health', 'infrastructure'] as const
export type FlagKey = (typeof flagKeys)[number]

const remoteFlag = z.object({
  key: z.enum(flagKeys),
  label: z.string(),
  /** Where in the application the feature shows. */
  surface: z.string(),
  description: z.string(),
  value: z.boolean(),
  defaultValue: z.boolean(),
  /** Whether the backend's flag service has decided. */
  source: z.enum(['flagship', 'default']),
  reason: z.string().optional(),
})
export type RemoteFlag = Readonly<z.output<typeof remoteFlag>>

/** What the backend says of the flags of a place. */
export type RemoteFlags = Readonly<z.output<typeof remoteFlags>>
export const remoteFlags = z.object({
  flags: z.array(remoteFlag).min(1).readonly(),
  environment: z.enum(['development', 'production']).default('production'),
})

const off = { value: false, defaultValue: false, source: 'default' } as const

/** Features that the backend switches. They are off until it says otherwise. */
export const FlagCatalogue: readonly RemoteFlag[] = [
  {
    key: 'changes',
    label: 'Changes',
    surface: 'Server sidebar',
    description: 'Show post-merge change history, reading guides, and revert controls in the sidebar.',
    ...off,
  },
  {
    key: 'health',
    label: 'Main health',
    surface: 'Server sidebar',
    description: 'Show SRE reliability pulses, golden-signal telemetry, and incident tracking in the sidebar.',
    ...off,
  },
  {
    key: 'infrastructure',
    label: 'Infrastructure',
    surface: 'Project panel',
    description: 'Show the Infrastructure tab and Cloudflare topology tools inside projects.',
    ...off,
  },
]

export const initialFlags: RemoteFlags = { flags: FlagCatalogue, environment: 'production' }
