import type { ModuleClient } from '#frontend/live/module-client.ts'
import { account, callContract, directChat } from '#src/backend/backend.ts'
import type { Stop } from '#src/lib/listeners.ts'
import { shownName, toChatNativePerson } from '#src/people/looks/chat-person.ts'
import { isSelfChat } from '#src/places/directory/direct-chat.ts'
import { poll } from './poll.ts'
import type { VoiceClient } from './voice-client.ts'

const RINGS_MS = 3000
/** Rings in chats that were quiet for longer aren't seen. */
const LATEST_CHATS = 50

/** Somebody calls in a direct chat. */
export type IncomingRing = {
  readonly dmId: string
  /** Milliseconds since the epoch. */
  readonly at: number
  readonly from: { readonly id: string; readonly name: string }
}

/** Looks for rings in the caller's direct chats. */
export function watchIncomingRings(
  voiceClient: Pick<VoiceClient, 'roomState'>,
  client: ModuleClient,
  selfId: string,
  onRings: (rings: readonly IncomingRing[]) => void,
): Stop {
  if (!selfId) return () => {}
  const names = new Map<string, string>()

  async function lookup(): Promise<IncomingRing[]> {
    const { items } = await callContract(client, directChat, 'mine', { limit: LATEST_CHATS })
    const chats = items.filter(chat => !chat.archived && !isSelfChat(chat, selfId))
    const found = await Promise.all(chats.map(({ id }) => ringOf(voiceClient, id)))
    const rings = found.filter(ring => ring !== null).filter(({ by }) => by !== selfId)
    await learnNames(rings.map(({ by }) => by))
    return rings.map(({ dmId, at, by }) => ({
      dmId,
      at,
      from: { id: by, name: names.get(by) ?? by },
    }))
  }

  async function learnNames(people: readonly string[]) {
    const ids = [...new Set(people)].filter(id => !names.has(id))
    if (ids.length === 0) return
    const accounts = await callContract(client, account, 'lookupMany', { ids }).catch(() => []) // an id will do
    for (const one of accounts) names.set(one.id, shownName(toChatNativePerson(one)))
  }

  return poll({
    ask: lookup,
    everyMs: RINGS_MS,
    onAnswer: onRings,
    onError: error => console.warn("[voice] couldn't refresh incoming calls", error),
  })
}

const ringOf = async (client: Pick<VoiceClient, 'roomState'>, chatId: string) => {
  const id = `dm:${chatId}`
  const state = await client.roomState({ scopeId: id, roomId: id }).catch(() => null) // asked again soon
  return state?.ring ? { ...state.ring, dmId: chatId } : null
}
