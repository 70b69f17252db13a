import { useMemo, useSyncExternalStore } from 'react'
import type { Stop } from '#src/lib/listeners.ts'
import type { SfuMeeting } from '../transport/meeting.ts'

const SAMPLE_MS = 2_000

export type CallQuality = 'good' | 'fair' | 'poor'

/** How the connection does. Loss and jitter are measured by the far end, so only while one sends. */
export type CallStats = {
  /** Milliseconds there and back. */
  readonly ping?: number
  /** Percent */
  readonly loss?: number
  /** Milliseconds */
  readonly jitter?: number
  readonly quality: CallQuality
}

type RawStats = Omit<CallStats, 'quality'> & { /** Packets, ever. */ readonly sent?: number }

type Measured = Pick<SfuMeeting, 'self'>

/** What the meeting's connection reports. */
export async function readCallStats({ self }: Measured): Promise<RawStats> {
  const producers = self.producers.filter(({ kind }) => kind === 'audio')
  const reports = await Promise.all(producers.map(producer => producer.getStats().catch(() => new Map())))
  const stats: { -readonly [Name in keyof RawStats]: number } = {}
  for (const report of reports.flatMap((each): Report[] => Array.from(each.values()))) {
    const { type, nominated, fractionLost, jitter, packetsSent } = report
    const isPath = type === 'candidate-pair' && nominated === true
    const isFarEnd = type === 'remote-inbound-rtp'
    const there = isPath ? report.currentRoundTripTime : isFarEnd ? report.roundTripTime : undefined
    if (isNumber(there)) stats.ping = Math.max(stats.ping ?? 0, Math.round(there * 1000))
    if (isFarEnd && isNumber(fractionLost)) stats.loss = Math.round(fractionLost * 1000) / 10
    if (isFarEnd && isNumber(jitter)) stats.jitter = Math.round(jitter * 1000)
    if (type === 'outbound-rtp' && isNumber(packetsSent)) stats.sent = (stats.sent ?? 0) + packetsSent
  }
  return stats
}

export function callQuality({ loss = 0, ping = 0 }: Pick<CallStats, 'loss' | 'ping'>): CallQuality {
  if (loss > 10 || ping > 400) return 'poor'
  return loss > 3 || ping > 200 ? 'fair' : 'good'
}

/** Samples the connection while somebody listens. Null until there is a ping. */
export function createCallQualityStore(meeting: Measured | undefined) {
  let snapshot: CallStats | null = null
  let sentBefore: number | undefined

  function take({ ping, loss, jitter, sent }: RawStats): boolean {
    const isFlowing = sent !== undefined && sentBefore !== undefined && sent > sentBefore
    sentBefore = sent
    if (!snapshot && ping === undefined) return false
    const figures = { ping: ping ?? snapshot?.ping, ...(isFlowing && { loss, jitter }) }
    snapshot = { ...figures, quality: callQuality(figures) }
    return true
  }

  return {
    getSnapshot: () => snapshot,
    subscribe: (listener: () => void): Stop => {
      if (!meeting) return () => {}
      let isOver = false
      const sample = async () => {
        const stats = await readCallStats(meeting)
        if (!isOver && take(stats)) listener()
      }
      void sample()
      const timer = setInterval(() => void sample(), SAMPLE_MS)
      return () => {
        isOver = true
        clearInterval(timer)
      }
    },
  }
}

export function useCallQuality(meeting: SfuMeeting | undefined): CallStats | null {
  const store = useMemo(() => createCallQualityStore(meeting), [meeting])
  return useSyncExternalStore(store.subscribe, store.getSnapshot)
}

/** The figures of a connection's reports that count here. */
type Report = Readonly<
  Partial<
    Record<
      'type' | 'nominated' | 'currentRoundTripTime' | 'roundTripTime' | 'fractionLost' | 'jitter' | 'packetsSent',
      unknown
    >
  >
>

const isNumber = (value: unknown): value is number => typeof value === 'number'
