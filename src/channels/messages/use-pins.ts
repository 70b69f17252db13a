import { useCallback, useMemo } from 'react'
import type { ModuleClient } from '#frontend/live/module-client.ts'
import { capability } from '#modules/capability/contract.ts'
import { channel } from '#modules/channel/contract.ts'
import { channelRecords } from '#modules/channel/records.ts'
import { callContract, currentProfileId, message, serverPlaceId } from '#src/backend/backend.ts'
import { useModulesConnection } from '#src/backend/modules/modules-live.tsx'
import { useNativeView } from '#src/backend/modules/native-view.ts'
import type { DirectoryQuery } from '#src/places/directory/directory-query.ts'
import { placeLocalId, toPlaceId } from '#src/places/directory/place-id.ts'
import { leaveOut } from '#src/places/directory/server-load-state.ts'
import { useAccounts } from '#src/places/directory/use-accounts.ts'
import { useAsyncQuery } from '#src/places/directory/use-async-query.ts'
import { type ChatNativeMessage, toChatNativeMessage } from './chat-message.ts'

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
  const key = ids && `pins:${placeId}:${viewerId ?? ''}:${ids.join(',')}`
  const { refetch, ...found } = useAsyncQuery(key, async () => {
    const [read, canPin] = await Promise.all([
      Promise.all((ids ?? []).map(id => callContract(client, message, 'get', { id, placeId }).catch(leaveOut))),
      placeId.startsWith('dm:') || mayPin(client, placeLocalId(placeId), viewerId),
    ])
    // One that was deleted meanwhile is no reason to show none.
    return { canPin, pinned: read.filter(found => found !== undefined) }
  })
  const pinned = found.data?.pinned
  const accounts = useAccounts(useMemo(() => pinned?.map(({ author }) => author.id) ?? [], [pinned]))
  const data = useMemo(() => {
    if (!found.data) return undefined
    const pinnedIds = new Set(ids)
    const messages = found.data.pinned
      .map(read => toChatNativeMessage(read, { viewerId, pinnedIds, accounts }))
      .toSorted((one, other) => other.created_at - one.created_at)
    return { messages, canPin: found.data.canPin }
  }, [found.data, ids, viewerId, accounts])

  const { refresh } = pins
  return {
    data,
    error: pins.error ?? found.error,
    fetching: pins.status === 'loading' || found.fetching,
    refetch: useCallback(async () => {
      refetch()
      await refresh()
    }, [refetch, refresh]),
  }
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
