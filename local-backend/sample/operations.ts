import { ops } from '#modules/ops/contract.ts'
import { chargeChecks, heartbeats } from '../places/operations.ts'
import type { Sample } from './parts.ts'

const HOURS = 24

const ERRORS = [
  {
    externalId: 'HARBOR-118',
    title: 'TypeError: find.photo is undefined',
    culprit: 'src/photos/upload.ts:12',
    surface: 'worker',
    release: '1.4.0',
    isNew: true,
    events: 23,
    users: 9,
    frame: 'at upload (src/photos/upload.ts:12:18)',
    busiest: 22,
  },
  {
    externalId: 'HARBOR-102',
    title: 'The map lost its drawing context',
    culprit: 'src/map/layer.ts:88',
    surface: 'web',
    release: '1.3.2',
    isNew: false,
    events: 41,
    users: 30,
    frame: 'at draw (src/map/layer.ts:88:5)',
    busiest: 9,
  },
] as const

/** How long each run took; a second number means that the first gateway gave no answer in time. */
const TRIAGE: readonly (readonly [title: string, latencyMs: number, fallbackMs?: number])[] = [
  ['Keep finds in a queue until they are sent', 820],
  ['Show a cloud on finds that aren’t sent yet', 640],
  ['Draw marks in one layer', 710],
  ['Ask for the camera later', 2400, 900],
  ['Make the key of a photo when it is taken', 930],
]

const DRIFT = [0.6, -0.4, 1.1, 0.2, -1.3, 0.9, 2.1, 0.3, -0.2, 0.7, 6.2, 1.4, 0.1, 1.2]

/** What the operators of the service see. */
export function fillOperations({ call, change, idOf, hoursAgo }: Sample) {
  const mara = idOf('mara')
  for (const { busiest, ...error } of ERRORS) {
    const hourlyCounts = Array.from({ length: HOURS }, (_, hour) =>
      Math.round(error.events / (2 + 3 * Math.abs(hour - busiest))),
    )
    call(mara, ops, 'recordError', { ...error, hourlyCounts }, hoursAgo(HOURS - busiest))
  }
  for (const [index, [title, latencyMs, fallbackMs]] of TRIAGE.entries()) {
    const isLast = index === TRIAGE.length - 1
    const run = {
      changeId: `change-${index}`,
      title,
      gateway: fallbackMs ? 'cloudflare' : 'vercel',
      fallback: fallbackMs !== undefined,
      latencyMs,
      fallbackMs,
      verdict: isLast ? 'review' : 'verified',
      runtimeScore: 0.3 + index / 10,
      sensitiveScore: 0.1,
      checksScore: 0,
      blastScore: isLast ? 2 : 1,
    } as const
    call(mara, ops, 'recordTriageRun', run, hoursAgo((TRIAGE.length - index) * 18 - 17))
  }
  change(({ store, now }) => {
    for (const [index, percent] of DRIFT.entries()) {
      const day = hoursAgo((DRIFT.length - index) * HOURS)
        .toISOString()
        .slice(0, 10)
      const gap = percent / 100
      const rows = [{ provider: 'cloudflare' as const, oursUsd: 40 * (1 + gap), billedUsd: 40, gap }]
      chargeChecks(store).put(day, { day, rows, at: Date.parse(now) })
    }
    for (const [id, label, hiccup] of [
      ['api', 'Commands', -1],
      ['streams', 'Live streams', 5],
      ['voice', 'Voice', 14],
    ] as const) {
      const cells = Array.from({ length: HOURS }, (_, hour) => {
        const isSlow = hour === hiccup
        const time = hoursAgo(HOURS - hour)
          .toISOString()
          .slice(11, 13)
        return {
          id: `${id}-${hour}`,
          status: isSlow ? ('degraded' as const) : ('operational' as const),
          label: `${time}:00`,
          detail: isSlow ? 'Slow for 12 minutes' : 'No trouble',
        }
      })
      const summary = hiccup < 0 ? '100%' : '99.2%'
      heartbeats(store).put(id, { id, label, summary, cells })
    }
  })
}
