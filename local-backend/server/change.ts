import type { Declaration } from '#core/contract.ts'
import { randomId } from '#core/random-id.ts'
import { validateNow, type InputOf } from '#core/schema.ts'
import { fillTopic, topicsOf } from '#core/topics.ts'
import type { StreamItem } from '#live/live-transport.ts'
import { streamScopeForTopic } from '#live/stream-scope.ts'
import type { Store } from './store.ts'

export type EventName<D extends Declaration> = keyof D['events'] & string
export type Payload<D extends Declaration, Event extends EventName<D>> = D['events'][Event] extends {
  readonly payload: infer S
}
  ? InputOf<S>
  : unknown

/** What code that changes the stored data works with. All of one change happens, or nothing. */
export type Change = {
  readonly store: Store
  /** Later than that of every change before. */
  readonly now: string
  readonly newId: () => string
  /** Tells those who follow the event's topics. */
  readonly publish: <D extends Declaration, Event extends EventName<D>>(
    contract: D,
    event: Event,
    payload: Payload<D, Event>,
  ) => void
  /** The same for what no contract declares. */
  readonly tell: (topic: string, event: string, payload: unknown) => void
  /** Makes a person's windows forget what came over the stream of a topic that they may no longer follow. */
  readonly revoke: (userId: string, topic: string) => void
}

export type MakeChange = <Result>(work: (change: Change) => Result, at?: Date) => Result

export function changesOf(store: Store): MakeChange {
  // Rows are compared by their times, so no two changes may share one, nor may time go back between two starts.
  const clock = store.table<number>('clock')
  let last = clock.get('last') ?? 0
  const nextTime = () => new Date((last = Math.max(last + 1, Date.now())))
  const put = (path: string, item: StreamItem) => store.append(path, item)
  const tell: Change['tell'] = (topic, event, payload) => {
    const path = streamScopeForTopic(topic)
    if (path) put(path, { topic, event, payload })
  }

  return (work, at = nextTime()) =>
    store.change(() => {
      const result = work({
        store,
        now: at.toISOString(),
        newId: randomId,
        publish(contract, name, given) {
          const event = contract.events[name]
          if (!event) throw new Error(`${contract.name} has no event ${name}`)
          const payload = event.payload ? checked(event.payload, given, `${contract.name} ${name}`) : given
          for (const template of topicsOf(event)) tell(fillTopic(template, payload), name, payload)
        },
        tell,
        revoke(userId, topic) {
          const scope = streamScopeForTopic(topic)
          if (!scope) return
          put(`/streams/user/${encodeURIComponent(userId)}`, { kind: 'scope_revoked', scope, reason: 'Access revoked' })
        },
      })
      if (store.hasWritten()) clock.put('last', last)
      return result
    })
}

/** For what the backend itself made: a misfit is its own fault, not the caller's. */
export function checked(schema: Parameters<typeof validateNow>[0], value: unknown, what: string): unknown {
  const validation = validateNow(schema, value)
  if (validation.ok) return validation.value
  const issues = validation.issues.map(({ path, message }) => `${path}: ${message}`)
  throw new Error(`${what} doesn’t fit its contract: ${issues.join('; ')}`)
}
