import { fillTopic } from '#core/topics.ts'
import type { Store } from '../server/store.ts'

type MayRead = (store: Store, userId: string, id: string) => boolean

/** Records of several kinds may share a topic's name. */
const readers = new Map<string, MayRead[]>()

/** Lets those follow a record's own topic, such as `notes:{id}`, who may read it. */
export function letFollow(topic: string, mayRead: MayRead) {
  const [, name] = /^([\w-]+):\{id\}$/.exec(topic) ?? []
  if (name) readers.set(name, [...(readers.get(name) ?? []), mayRead])
}

export function mayReadTopic(store: Store, userId: string, topic: string): boolean {
  const [name = '', id = ''] = topic.split(/:(.*)/s)
  return readers.get(name)?.some(mayRead => mayRead(store, userId, id)) ?? false
}

type Payload = Readonly<Record<string, unknown>>
type Told = {
  readonly topics: readonly string[]
  /** The record as it is now, if it is still there. */
  readonly now: (store: Store, payload: Payload) => unknown
}

const tellers = new Map<string, readonly Told[]>()

/** Names an event that tells a whole record. */
export const showAsNow = (event: string, told: Told) => void tellers.set(event, [...(tellers.get(event) ?? []), told])

/** What such an event says to who reads it now. Others say what they said at first. */
export function shownRecord(store: Store, topic: unknown, event: unknown, payload: Payload): unknown {
  const told = tellers.get(String(event))?.find(({ topics }) => topics.some(form => fillTopic(form, payload) === topic))
  return told ? told.now(store, payload) : payload
}
