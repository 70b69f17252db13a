import { directChat } from '#modules/direct-chat/contract.ts'
import type { DirectChat } from '#modules/direct-chat/data.ts'
import { accounts } from '../people/accounts.ts'
import type { Change } from '../server/change.ts'
import type { Store } from '../server/store.ts'
import { directChats } from './places.ts'

/** The chat of exactly these people and bots. */
export const chatOf = (store: Store, ids: readonly string[]): DirectChat | undefined =>
  [...directChats(store).values()].find(
    ({ members }) => members.length === ids.length && members.every(({ id }) => ids.includes(id)),
  )

export function changeChat({ store, now, publish }: Change, chat: DirectChat, fields: Partial<DirectChat>): DirectChat {
  const changed = { ...chat, ...fields, updatedAt: now }
  directChats(store).put(chat.id, changed)
  publish(directChat, 'changed', changed)
  return changed
}

export function beginChat({ store, now, newId, publish }: Change, ids: readonly string[]): DirectChat {
  const id = newId()
  const members = ids.map(member => ({ id: member, kind: accounts(store).get(member)?.kind ?? 'person' }))
  const chat = { id, placeId: `dm:${id}`, members, archived: false, createdAt: now, updatedAt: now }
  directChats(store).put(id, chat)
  publish(directChat, 'opened', chat)
  for (const memberId of ids) publish(directChat, 'joined', { chatId: id, memberId })
  return chat
}
