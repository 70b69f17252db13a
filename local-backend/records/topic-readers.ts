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
