import type { OpsTriageRun } from '#modules/ops/data.ts'

type Run = Pick<OpsTriageRun, 'gateway' | 'fallback' | 'verdict' | 'latencyMs'>

export type RunFilter = 'all' | 'vercel' | 'cloudflare' | 'fallback'

export const matchingRuns = <Shown extends Run>(runs: readonly Shown[], filter: RunFilter): readonly Shown[] =>
  runs.filter(run => filter === 'all' || (filter === 'fallback' ? run.fallback : run.gateway === filter))

/** In percent, with one decimal where it has one. */
export const shareOfRuns = (count: number, total: number): number =>
  total === 0 ? 0 : Math.round((count * 1000) / total) / 10

/**
 * One point a run, numbered in their order; those that fell back belong to another series. What is slower than the
 * chart is high has no point: it would lie on what stands above the chart.
 */
export const latencyPoints = (runs: readonly Run[], highestMs: number) =>
  runs.map(({ fallback, latencyMs }, index) => ({
    run: String(index + 1),
    ...(latencyMs <= highestMs && { [fallback ? 'fallback' : 'primary']: latencyMs }),
  }))
