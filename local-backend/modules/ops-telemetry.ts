import type { OpsTelemetry } from '#modules/ops/telemetry.ts'
import { accounts } from '../people/accounts.ts'
import { messagesIn } from '../places/messages.ts'
import { chargeChecks, heartbeats } from '../places/operations.ts'
import { directChats, homes, servers, serversOf } from '../places/places.ts'
import { voiceUsage } from '../places/voice.ts'
import type { AnyCaller } from '../server/handlers.ts'
import type { Store } from '../server/store.ts'
import { checkOperator } from './operator-access.ts'

const HOUR_MS = 3_600_000
const DAY_MS = 24 * HOUR_MS

/** The figures of this backend, as far as it knows them. */
export function telemetryOf(context: AnyCaller, windowDays: 7 | 14 | 30): OpsTelemetry {
  checkOperator(context)
  const { store, now } = context
  return {
    billingDrift: [...chargeChecks(store).values()].flatMap(({ day, rows }) =>
      rows.map(({ provider, oursUsd, billedUsd, gap, problem }) => {
        const driftPct = Math.round((gap ?? 0) * 1000) / 10
        return { day, driftPct, oursUsd, billedUsd, provider, problem }
      }),
    ),
    voiceServers: [...servers(store).values()]
      .map(({ id: serverId, placeId, name }) => {
        const { usedHours = 0, capHours = 1, over, near } = voiceUsage(context, placeId)
        return { serverId, name, usedHours, capHours, over, near }
      })
      .filter(({ usedHours }) => usedHours > 0)
      .sort((a, b) => b.usedHours - a.usedHours),
    signupHourly: hoursOf(store, Date.parse(now)),
    growth: growthOf(store, Date.parse(now), windowDays),
    heartbeats: [...heartbeats(store).values()],
  }
}

const madeAt = (store: Store) =>
  [...accounts(store).values()].filter(({ kind }) => kind === 'person').map(({ createdAt }) => Date.parse(createdAt))

const between = (times: readonly number[], from: number, to: number) =>
  times.filter(time => time > from && time <= to).length

function hoursOf(store: Store, now: number) {
  const times = madeAt(store)
  const end = Math.ceil(now / HOUR_MS) * HOUR_MS
  return Array.from({ length: 24 }, (_, index) => {
    const from = end - (24 - index) * HOUR_MS
    return { hour: new Date(from).toISOString(), count: between(times, from, from + HOUR_MS) }
  })
}

function growthOf(store: Store, now: number, windowDays: 7 | 14 | 30): OpsTelemetry['growth'] {
  const times = madeAt(store)
  const windowMs = windowDays * DAY_MS
  const senders = new Set<string>()
  for (const placeId of [...homes(store).entries()].map(([id]) => `channel:${id}`).concat(chatsOf(store))) {
    for (const { message } of messagesIn(store, placeId).values()) {
      if (Date.parse(message.at) > now - windowMs) senders.add(message.author.id)
    }
  }
  const people = [...accounts(store).values()].filter(({ kind }) => kind === 'person')
  const joined = people.filter(({ id }) => serversOf(store, id).length > 0)
  const steps = [
    { label: 'Made an account', count: people.length },
    { label: 'Joined a server', count: joined.length },
    { label: 'Wrote a message', count: joined.filter(({ id }) => senders.has(id)).length },
  ]
  const share = (part: number, whole: number) => (whole ? Math.round((part / whole) * 100) : 0)
  return {
    windowDays,
    totalAccounts: times.length,
    newAccounts: between(times, now - windowMs, now),
    priorAccounts: between(times, now - 2 * windowMs, now - windowMs),
    activeSenders: people.filter(({ id }) => senders.has(id)).length,
    series: Array.from({ length: windowDays }, (_, index) => {
      const to = now - (windowDays - 1 - index) * DAY_MS
      const day = new Date(to).toISOString().slice(0, 10)
      const previous = between(times, to - DAY_MS - windowMs, to - windowMs)
      return { day, current: between(times, to - DAY_MS, to), previous }
    }),
    funnel: steps.map(({ label, count }, index) => ({
      label,
      count,
      stepPct: share(count, steps[index - 1]?.count ?? count),
      overallPct: share(count, people.length),
    })),
    surfaces: [],
  }
}

const chatsOf = (store: Store) => [...directChats(store).entries()].map(([id]) => `dm:${id}`)
