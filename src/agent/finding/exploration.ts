import type { RevealStep } from './reveal-steps.ts'

/** What an agent found behind closed sections; a path is the labels of what was opened, from the outside in. */
export class Exploration {
  readonly labels = new Map<string, Set<string>>()
  readonly routes = new Map<string, readonly RevealStep[]>()
  /** Everything was looked at, and what was sought wasn't there. */
  isComplete = false
  /** Something couldn't be opened or was one too many. */
  isCut = false
}

export const pathOf = (route: readonly RevealStep[]): string => route.map(({ item }) => item.label).join(' > ')
