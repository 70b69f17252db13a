import type { Usage } from './data.ts'

type Share = { readonly id: string; readonly tokens: number; readonly turns: number }

export type ProjectUsage = {
  readonly tokens: number
  /** The earliest counted step, in milliseconds since the epoch; 0 without one. */
  readonly since: number
  readonly threads: readonly (Share & { readonly name: string })[]
  readonly models: readonly Share[]
}

/** What a project used, by thread and by model, most first. Steps without tokens count nowhere. */
export function summarizeProjectUsage(
  projectId: string,
  records: readonly Usage[],
  titles: ReadonlyMap<string, string>,
): ProjectUsage {
  const counted = records.filter(({ amounts }) => amounts.totalTokens > 0)
  const times = counted.map(({ at }) => Date.parse(at)).filter(time => !Number.isNaN(time))
  const nameOf = (key: string) =>
    key === projectId || key === `coordinator:${projectId}`
      ? 'Project chat'
      : (titles.get(key) ?? 'A thread that was removed')
  return {
    tokens: counted.reduce((sum, { amounts }) => sum + amounts.totalTokens, 0),
    since: times.length > 0 ? Math.min(...times) : 0,
    threads: sharesOf(counted, usageKeyOf).map(share => ({ ...share, name: nameOf(share.id) })),
    models: sharesOf(counted, ({ model }) => model || 'default'),
  }
}

/** The thread in which a step ran, or else its session or place. */
export function usageKeyOf({ placeId, sessionId }: Pick<Usage, 'placeId' | 'sessionId'>): string {
  const [, thread] = placeId.split(/\/thread\/(.*)/s)
  return thread || (sessionId ?? placeId)
}

function sharesOf(records: readonly Usage[], keyOf: (record: Usage) => string): Share[] {
  const shares = new Map<string, Share>()
  for (const record of records) {
    const id = keyOf(record)
    const { tokens, turns } = shares.get(id) ?? { tokens: 0, turns: 0 }
    shares.set(id, { id, tokens: tokens + record.amounts.totalTokens, turns: turns + 1 })
  }
  return [...shares.values()].sort((a, b) => b.tokens - a.tokens || (a.id < b.id ? -1 : 1))
}
