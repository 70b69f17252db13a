import type { ModuleClient } from '#frontend/live/module-client.ts'
import { channel } from '#modules/channel/contract.ts'
import { callContract } from '#src/backend/backend.ts'
import { settleCommand } from '#src/backend/modules/settle-command.ts'
import type { RunningCommand } from '#src/records/commands/commands.ts'

type MarkRead = (placeId: string) => Pick<RunningCommand, 'result'>

/** Marks a direct chat (`dm:<id>`) read, or all of a server's text channels. Fails with the first mark that does. */
export async function markPlaceRead(client: ModuleClient, markRead: MarkRead, room: string): Promise<void> {
  const places = room.startsWith('dm:') ? [room] : await textPlaces(client, room)
  await Promise.all(places.map(placeId => settleCommand(markRead(placeId))))
}

async function textPlaces(client: ModuleClient, serverId: string): Promise<string[]> {
  const { items } = await callContract(client, channel, 'list', { serverId, includeArchived: true })
  return items.flatMap(({ id, kind }) => (kind === 'voice' ? [] : [`channel:${id}`]))
}
