import type { EnvironmentForm } from '../data/environment-form.ts'

export const environmentLockTexts = {
  environment: 'Only admins and people they choose can change this project’s environment.',
  secrets: 'Only admins and people they choose can add or remove secrets.',
} as const

export const networkAccessTexts: Readonly<Record<EnvironmentForm['network'], string>> = {
  full: 'Bots can reach any site.',
  limited: 'Bots can reach GitHub, the package registries if you allow them, and the domains you list.',
  none: "Bots can reach GitHub only. Use this for work that shouldn't leave the sandbox.",
}
