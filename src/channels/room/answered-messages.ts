import type { Message } from '#modules/message/data.ts'
import { createListeners } from '#src/lib/listeners.ts'
import { isUnavailable } from '#src/places/directory/server-load-state.ts'
import { asError } from '#src/records/record-errors.ts'

/** By id; null for what was deleted. */
export type AnsweredMessages = ReadonlyMap<string, Message | null>

/** Messages that others answer, from before those that are loaded. */
export function createAnsweredMessages(read: (id: string) => Promise<Message>) {
  const listeners = createListeners()
  const asked = new Set<string>()
  let known: AnsweredMessages = new Map()
  const note = (id: string, message: Message | null) => {
    known = new Map(known).set(id, message)
    listeners.tell()
  }
  return {
    subscribe: listeners.add,
    getSnapshot: () => known,
    need(ids: Iterable<string>) {
      for (const id of ids) {
        if (asked.has(id)) continue
        asked.add(id)
        read(id).then(
          message => note(id, message),
          (reason: unknown) => {
            if (isUnavailable(asError(reason))) note(id, null)
            else asked.delete(id) // it is asked for again with the next change
          },
        )
      }
    },
    /** What is heard of any message. */
    take(id: string, message: Message | null) {
      if (message && !asked.has(id)) return
      asked.add(id)
      note(id, message)
    },
  }
}
