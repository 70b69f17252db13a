import { useMemo } from 'react'
import type { ModuleClient } from '#frontend/live/module-client.ts'
import { capability } from '#modules/capability/contract.ts'
import { channel } from '#modules/channel/contract.ts'
import { channelRecords } from '#modules/channel/records.ts'
import { callContract, currentProfileId, serverPlaceId } from '#src/backend/backend.ts'
import { useModulesConnection } from '#src/backend/modules/modules-live.tsx'
import { useNativeView } from '#src/backend/modules/native-view.ts'
import { type DirectoryQuery, refetchAll } from '#src/places/directory/directory-query.ts'
import { placeLocalId, toPlaceId } from '#src/places/directory/place-id.ts'
import { useAccounts } from '#src/places/directory/use-accounts.ts'
import { useAsyncQuery } from '#src/records/use-async-query.ts'
import { type ChatNativeMessage, toChatNativeMessage } from './chat-message.ts'
import { useMessages } from './use-messages.ts'

type Pins = {
  /** Newest first. */
  readonly messages: readonly ChatNativeMessage[]
  readonly canPin: boolean
}

/** What is pinned in a place, and whether the person may change that. */
export function usePins(place: string): DirectoryQuery<Pins> {
  const placeId = toPlaceId(place)
  const viewerId = currentProfileId()
  const { client } = useModulesConnection()
  const pins = useNativeView(channelRecords, 'pins', { placeId })
  const ids = useMemo(() => pins.data?.items.map(({ messageId }) => messageId), [pins.data])
  const found = useMessages(useMemo(() => (ids ? [{ placeId, ids }] : []), [placeId, ids]))
  const pinned = found.messages
  const { data: canPin } = useAsyncQuery(
    `pins:${placeId}:${viewerId ?? ''}`,
    async () => placeId.startsWith('dm:') || mayPin(client, placeLocalId(placeId), viewerId),
  )
  const accounts = useAccounts(useMemo(() => Array.from(pinned?.values() ?? [], ({ author }) => author.id), [pinned]))
  const data = useMemo(() => {
    if (!ids || !pinned || canPin === undefined) return undefined
    const pinnedIds = new Set(ids)
    const messages = Array.from(pinned.values(), read =>
      toChatNativeMessage(read, { viewerId, pinnedIds, accounts }),
    ).toSorted((one, other) => other.created_at - one.created_at)
    return { messages, canPin }
  }, [canPin, pinned, ids, viewerId, accounts])

  const error = pins.error ?? found.error
  return { data, error, fetching: !data && !error, refetch: refetchAll(pins, found) }
}

/** Whether the person may manage the messages of the server that the channel belongs to. */
async function mayPin(client: ModuleClient, channelId: string, userId: string | undefined): Promise<boolean> {
  try {
    const { serverId } = await callContract(client, channel, 'get', { id: channelId })
    return await mayManageMessages(client, serverId, userId)
  } catch {
    return false // a thread, or a channel that is closed to them
  }
}

export async function mayManageMessages(client: ModuleClient, serverId: string, userId: string | undefined) {
  if (userId === undefined) return false
  const scopeId = serverPlaceId(serverId)
  const question = { scopeId, actorId: userId, object: scopeId, relation: 'can_manage_messages' }
  return callContract(client, capability, 'check', question).then(
    ({ allowed }) => allowed,
    () => false,
  )
}
