import { directChat } from '#modules/direct-chat/contract.ts'
import type { DirectChat } from '#modules/direct-chat/data.ts'
import { accounts } from '../people/accounts.ts'
import type { Change } from '../server/change.ts'
import type { Store } from '../server/store.ts'
import { directChats } from './places.ts'

/** Those that a person or a bot left. People may come back, and read what was said meanwhile. */
const leftChats = (store: Store) => store.table<true>('leftChats')

/** The chat of exactly these people and bots. What is left of a larger one counts only where there is no other. */
export function chatOf(store: Store, ids: readonly string[]): DirectChat | undefined {
  const all = [...directChats(store).values()].filter(
    ({ members }) => members.length === ids.length && members.every(({ id }) => ids.includes(id)),
  )
  return all.find(({ id }) => !leftChats(store).get(id)) ?? all[0]
}

export function changeChat({ store, now, publish }: Change, chat: DirectChat, fields: Partial<DirectChat>): DirectChat {
  const changed = { ...chat, ...fields, updatedAt: now }
  directChats(store).put(chat.id, changed)
  if (changed.members.length < chat.members.length) leftChats(store).put(chat.id, true)
  publish(directChat, 'changed', changed)
  return changed
}

export function beginChat({ store, now, newId, publish }: Change, ids: readonly string[]): DirectChat {
  const id = newId()
  const members = ids.map(member => ({ id: member, kind: accounts(store).get(member)?.kind ?? 'person' }))
  const chat: DirectChat = { id, placeId: `dm:${id}`, members, archived: false, createdAt: now, updatedAt: now }
  directChats(store).put(id, chat)
  publish(directChat, 'opened', chat)
  for (const memberId of ids) publish(directChat, 'joined', { chatId: id, memberId })
  return chat
}
