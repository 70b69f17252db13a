import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { callQuality, createCallQualityStore } from './call-quality.ts'

beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

type Sample = { readonly ping?: number; readonly loss?: number; readonly sent?: number }

/** What a store says after each of the samples, which come 2 s apart. */
async function statsAfter(samples: readonly Sample[]) {
  const reports = samples.map(({ ping, loss = 0, sent }) => [
    { type: 'candidate-pair', nominated: true, currentRoundTripTime: ping },
    { type: 'candidate-pair', nominated: false, currentRoundTripTime: 9 },
    { type: 'remote-inbound-rtp', fractionLost: loss, jitter: 0.004 },
    { type: 'outbound-rtp', packetsSent: sent },
  ])
  const getStats = async () => new Map(Object.entries(reports.shift() ?? [])) as unknown as RTCStatsReport
  const self = { producers: [{ kind: 'audio', getStats }] }
  const store = createCallQualityStore({ self } as unknown as Parameters<typeof createCallQualityStore>[0])
  const seen: unknown[] = []
  const stop = store.subscribe(() => {})
  for (const _ of samples) {
    await vi.advanceTimersByTimeAsync(0)
    seen.push(store.getSnapshot())
    await vi.advanceTimersByTimeAsync(2_000)
  }
  stop()
  return seen
}

test('loss and jitter show only while one sends, and the ping stays', async () => {
  const seen = await statsAfter([
    { sent: 5 },
    { ping: 0.0314, loss: 0.5, sent: 5 },
    { ping: 0.02, loss: 0.05, sent: 9 },
    { loss: 0.05, sent: 9 },
  ])
  expect(seen).toEqual([
    null,
    { ping: 31, quality: 'good' },
    { ping: 20, loss: 5, jitter: 4, quality: 'fair' },
    { ping: 20, quality: 'good' },
  ])
})

test.each([
  [{}, 'good'],
  [{ loss: 3, ping: 200 }, 'good'],
  [{ loss: 3.1 }, 'fair'],
  [{ ping: 201 }, 'fair'],
  [{ loss: 10.1 }, 'poor'],
  [{ loss: 0, ping: 401 }, 'poor'],
])('%j is %s', (figures, quality) => expect(callQuality(figures)).toBe(quality))
