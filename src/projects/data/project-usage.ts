/** What a project has used, by thread and by model, the most first. */
export type ProjectUsageSummary = {
  readonly tokens: number
  /** When the earliest counted step ended, in epoch milliseconds; 0 when none did. */
  readonly since: number
  readonly threads: readonly (Used & { readonly name: string })[]
  readonly models: readonly Used[]
}

type Used = { readonly id: string; readonly tokens: number; readonly turns: number }
