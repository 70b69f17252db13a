import type { Stop } from '#src/lib/listeners.ts'

type Goodbye = () => Promise<unknown>

/** What others go on seeing of somebody who has gone, such as "online", unless it is said in time that it is over. */
const goodbyes = new Set<Goodbye>()

export function onGoodbye(say: Goodbye): Stop {
  goodbyes.add(say)
  return () => void goodbyes.delete(say)
}

/** Done when all is said, or couldn't be. Only a session that still holds can say it. */
export async function sayGoodbye(): Promise<void> {
  await Promise.allSettled(Array.from(goodbyes, say => say()))
}
