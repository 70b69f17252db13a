import type { ModuleClient } from '#frontend/live/module-client.ts'
import { wholeList } from '#frontend/live/whole-list.ts'
import { channel } from '#modules/channel/contract.ts'
import type { ChatPlaceId } from '#modules/fields.ts'
import { readState } from '#modules/read-state/contract.ts'
import { callContract } from '#src/backend/backend.ts'
import { settleCommand } from '#src/backend/modules/settle-command.ts'
import type { RunningCommand } from '#src/records/commands/commands.ts'
import { toPlaceId } from '../directory/place-id.ts'

type MarkRead = (placeId: ChatPlaceId) => Pick<RunningCommand, 'result'>

/**
 * Marks a direct chat (`dm:<id>`) read, or all of a server's text channels with their threads. Fails with the first mark
 * that does.
 */
export async function markPlaceRead(client: ModuleClient, markRead: MarkRead, room: string): Promise<void> {
  const places = room.startsWith('dm:') ? [toPlaceId(room)] : await textPlaces(client, room)
  await Promise.all(places.map(placeId => settleCommand(markRead(placeId))))
}

async function textPlaces(client: ModuleClient, serverId: string): Promise<ChatPlaceId[]> {
  const [{ items }, unread] = await Promise.all([
    callContract(client, channel, 'list', { serverId, includeArchived: true }),
    wholeList(cursor => callContract(client, readState, 'mine', { limit: 100, cursor })),
  ])
  const ids = new Set(items.flatMap(({ id, kind }) => (kind === 'voice' ? [] : [id])))
  const threads = unread.items.filter(({ parentId = '' }) => ids.has(parentId))
  return [...Array.from(ids, id => toPlaceId(id)), ...threads.map(({ placeId }) => placeId)]
}
