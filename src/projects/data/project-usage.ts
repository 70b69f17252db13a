import type { Usage } from '#modules/wallet/data.ts'

/** What a project has used, by thread and by model, the most first. */
export type UsageSummary = {
  readonly tokens: number
  /** When the earliest counted step ended, in epoch milliseconds; 0 when none did. */
  readonly since: number
  readonly threads: readonly (Used & { readonly name: string })[]
  readonly models: readonly Used[]
}

type Used = { readonly id: string; readonly tokens: number; readonly turns: number }

export function summarizeUsage(
  projectId: string,
  steps: readonly Usage[],
  threadTitles: ReadonlyMap<string, string>,
): UsageSummary {
  const counted = steps.filter(({ amounts }) => amounts.totalTokens > 0)
  const times = counted.flatMap(({ at }) => Date.parse(at) || [])
  const nameOf = (id: string) =>
    id === projectId || id === `coordinator:${projectId}`
      ? 'Project chat'
      : (threadTitles.get(id) ?? 'A thread that was removed')
  return {
    tokens: counted.reduce((sum, { amounts }) => sum + amounts.totalTokens, 0),
    since: times.length > 0 ? Math.min(...times) : 0,
    threads: usedBy(counted, usageKeyOf).map(used => ({ ...used, name: nameOf(used.id) })),
    models: usedBy(counted, ({ model }) => model || 'default'),
  }
}

/** The thread that a step belongs to, else its session or its place. */
export function usageKeyOf({ placeId, sessionId }: Pick<Usage, 'placeId' | 'sessionId'>): string {
  const [, threadId] = /\/thread\/([^]+)/.exec(placeId) ?? []
  return threadId ?? sessionId ?? placeId
}

function usedBy(steps: readonly Usage[], keyOf: (step: Usage) => string): readonly Used[] {
  const used = new Map<string, Used>()
  for (const step of steps) {
    const id = keyOf(step)
    const { tokens, turns } = used.get(id) ?? { tokens: 0, turns: 0 }
    used.set(id, { id, tokens: tokens + step.amounts.totalTokens, turns: turns + 1 })
  }
  return [...used.values()].sort((a, b) => b.tokens - a.tokens || (a.id < b.id ? -1 : 1))
}
