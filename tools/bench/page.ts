/** A piece of work beside the plainest code that does the same. */
export type Bench = {
  readonly name: string
  /** The ratio of the medians that the work may cost. */
  readonly atMost: number
  readonly run: () => unknown
  readonly baseline: () => unknown
}
/** How far something lies from where it belongs, in pixels. */
export type Deviation = { readonly name: string; readonly atMost: number; readonly px: () => Promise<number> }
export type Measured = { name: string; atMost: number } & ({ ms: number; baselineMs: number } | { px: number })

const ROUNDS = 15
const WARM_UP = 3

const files = import.meta.glob<{ benches: readonly (Bench | Deviation)[] }>(
  '/{src,realtime,frontend}/**/*.bench.{ts,tsx}',
)

/** Both sides take turns, so that a busy moment of the machine hits both. */
async function measure({ name, atMost, run, baseline }: Bench): Promise<Measured> {
  const times: { own: number[]; plain: number[] } = { own: [], plain: [] }
  for (let round = -WARM_UP; round < ROUNDS; round++) {
    const own = await timeOf(run)
    const plain = await timeOf(baseline)
    if (round < 0) continue
    times.own.push(own)
    times.plain.push(plain)
  }
  return { name, atMost, ms: median(times.own), baselineMs: median(times.plain) }
}

async function timeOf(work: () => unknown) {
  const begin = performance.now()
  await work()
  return performance.now() - begin
}

const median = (times: number[]) => times.toSorted((a, b) => a - b)[times.length >> 1] ?? 0

declare global {
  var benchFiles: readonly string[]
  var runBenches: (file: string) => Promise<Measured[]>
}

globalThis.benchFiles = Object.keys(files)
globalThis.runBenches = async file => {
  const results: Measured[] = []
  const { benches = [] } = (await files[file]?.()) ?? {}
  for (const bench of benches) {
    results.push('px' in bench ? { ...bench, px: await bench.px() } : await measure(bench))
  }
  return results
}
