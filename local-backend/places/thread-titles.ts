import { channel as contract } from '#modules/channel/contract.ts'
import type { ChannelThread } from '#modules/channel/data.ts'
import { threadName } from '#src/lib/markdown/thread-name.ts'
import type { Message } from '#modules/message/data.ts'
import type { Change } from '../server/change.ts'
import { threads, type Place } from './places.ts'

/**
 * A thread that is called as its message goes on being so when that is edited, and says nothing of it when that is taken
 * away; a post's title goes with the post. Answers the title that was replaced.
 */
export function retitleThread(change: Change, place: Place, { id, text }: Message, next: string | null) {
  const thread = threadOn(change, place, id)
  const isPost = next === null && 'channel' in place && place.channel.kind === 'forum'
  if (!thread || !(isPost || thread.name === threadName(text))) return undefined
  nameThread(change, thread, threadName(next ?? ''))
  return thread.name
}

/** The message is back. */
export function restoreTitle(change: Change, place: Place, { id }: Message, name: string | undefined) {
  const thread = threadOn(change, place, id)
  if (thread && name) nameThread(change, thread, name)
}

const threadOn = ({ store }: Change, place: Place, messageId: string): ChannelThread | undefined =>
  'channel' in place
    ? [...threads(store, place.channel.serverId).values()].find(thread => thread.messageId === messageId)
    : undefined

function nameThread({ store, now, publish }: Change, known: ChannelThread, name: string) {
  if (known.name === name) return
  const named = { ...known, name, updatedAt: now }
  threads(store, known.serverId).put(known.id, named)
  publish(contract, 'threadChanged', named)
}
