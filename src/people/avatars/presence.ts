import { colorTokens } from '#design/tokens/tokens.stylex.ts'

export const presenceLabels = {
  online: 'Online',
  idle: 'Idle',
  dnd: 'Do Not Disturb',
  invisible: 'Invisible',
  offline: 'Offline',
} as const

export type PresenceState = keyof typeof presenceLabels

/** States without a colour show no dot. */
export const presenceColors: Readonly<Partial<Record<PresenceState, string>>> = {
  online: colorTokens.backgroundPresenceVivid,
  idle: colorTokens.backgroundWarning,
  dnd: colorTokens.backgroundDestructive,
}
