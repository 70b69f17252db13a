import { useEffect, useEffectEvent, useState } from 'react'
import { useLocation, useRouter } from '@tanstack/react-router'
import { defaultToaster } from '#kit/overlays/toast/toaster.ts'
import type { ModuleClient } from '#frontend/live/module-client.ts'
import { channel } from '#modules/channel/contract.ts'
import type { ChatPlaceId } from '#modules/fields.ts'
import { callContract, message } from '#src/backend/backend.ts'
import { useModulesConnection } from '#src/backend/modules/modules-live.tsx'
import { waitHere } from '#src/lib/wait-here.ts'
import { placeLocalId, toPlaceId } from '#src/places/directory/place-id.ts'
import { repeatedRead } from '#src/records/repeated-read.ts'
import type { PlaceState } from '../place/place-state.ts'
import type { useOpenThread } from './use-open-thread.ts'
import type { JumpTarget, MessageSource, MessageTarget } from './workspace-state.ts'

/** The ways to a message, from the inbox, from what was made of it, and from a link. */
export function useMessageWays(
  { sid, cid, server, channel: open }: PlaceState,
  { focusThread }: Pick<ReturnType<typeof useOpenThread>, 'focusThread'>,
  onLeave: () => void,
) {
  const router = useRouter()
  const { client } = useModulesConnection()
  const [jump, setJump] = useState<JumpTarget | null>(null)

  function focusMessage({ channelId, thread, message: to }: Omit<MessageTarget, 'room'>, exact: boolean) {
    if (thread) focusThread({ channelId, threadId: thread, ...(to && { focus: { ...to, exact } }) })
    else if (to) setJump({ channelId, ...to, exact, n: Date.now() })
  }

  function openFromInbox(target: MessageTarget, exact = false) {
    onLeave()
    const { room, channelId, thread, message: to } = target
    const isProject = server?.channels.some(({ _id, bot_project }) => _id === channelId && bot_project)
    // The chat of a project finds its rows by itself.
    const search = isProject && to ? { message: `message:${to.id}` } : { thread }
    void (room.startsWith('dm:')
      ? router.navigate({ to: '/channels/dms/$dmId', params: { dmId: channelId }, search })
      : router.navigate({ to: '/channels/$sid/$cid', params: { sid: room, cid: channelId }, search }))
    focusMessage(target, exact)
  }

  /** The server and channel of a place, or its chat. */
  async function homeOf({ placeId, parentId }: Found): Promise<Home | undefined> {
    const id = placeLocalId(placeId)
    if (placeId.startsWith('dm:')) return { room: placeId, channelId: id }
    if (parentId === undefined) return channelHome(client, id, server)
    const parent = await channelHome(client, parentId, server)
    return parent && { ...parent, thread: id }
  }

  async function onOpenSourceMessage(source: MessageSource) {
    const { placeId, messageId } = source
    if (placeId.startsWith('project:')) {
      const cid = placeId.slice('project:'.length)
      return server
        ? router.navigate({
            to: '/channels/$sid/$cid',
            params: { sid: server._id, cid },
            search: { message: messageId },
          })
        : router.navigate({ to: '/modules/projects/$id/board', params: { id: cid } })
    }
    const unfound = { placeId: toPlaceId(placeId), at: Date.now() } // the screen says that it is gone
    const finding = readMessage(client, source)
      .catch((): Found => unfound)
      .then(async found => ({ ...found, home: await homeOf(found) }))
    const { answer, isHere } = await waitHere(finding)
    if (!isHere) return
    const { at, home } = answer
    if (home) openFromInbox({ ...home, message: { id: messageId, at } }, true)
    else defaultToaster.error('Couldn’t open the source message.')
  }

  const { thread, message: linked } = useLocation({ select: ({ search }) => search })
  const isKnown = open !== undefined && !open.bot_project
  const follow = useEffectEvent(focusMessage)
  useEffect(() => {
    if (!isKnown || !linked || !cid) return undefined
    let isWanted = true
    const placeId = sid === 'dms' && !thread ? `dm:${cid}` : `channel:${thread ?? cid}`
    const lead = (at: number) => {
      follow({ channelId: cid, thread, message: { id: linked, at } }, true)
      // Else the same link would do nothing the next time.
      void router.navigate({ to: '.', search: before => ({ ...before, message: undefined }), replace: true })
    }
    const read = async () => {
      try {
        const { at } = await readMessage(client, { placeId, messageId: linked })
        repeats.answered()
        if (isWanted) lead(at)
      } catch (error) {
        if (isWanted && !repeats.tryLater(error)) lead(Date.now()) // the screen says that it is gone
      }
    }
    const repeats = repeatedRead(() => void read())
    void read()
    return () => {
      isWanted = false
      repeats.stop()
    }
  }, [router, client, isKnown, sid, cid, thread, linked])

  return { jump, onJumped: () => setJump(null), openFromInbox, onOpenSourceMessage }
}

type Found = {
  readonly placeId: ChatPlaceId
  readonly at: number
  /** The channel of a thread. Not every backend tells it. */
  readonly parentId?: string
}

async function readMessage(client: ModuleClient, { placeId: from, messageId }: MessageSource): Promise<Found> {
  const placeId = toPlaceId(from)
  const { at, parentId } = await callContract(client, message, 'get', { id: messageId, placeId })
  return { placeId, at: Date.parse(at), ...(parentId !== undefined && { parentId }) }
}

type Home = { readonly room: string; readonly channelId: string; readonly thread?: string }

/** The server of a channel; of a thread also the channel that it belongs to. */
async function channelHome(client: ModuleClient, id: string, server: PlaceState['server']): Promise<Home | undefined> {
  if (server?.channels.some(({ _id }) => _id === id)) return { room: server._id, channelId: id }
  try {
    const { serverId } = await callContract(client, channel, 'get', { id })
    return { room: serverId, channelId: id }
  } catch {
    // it may be a thread
  }
  if (!server) return undefined
  const serverId = server._id
  const parents = server.channels.filter(({ type }) => type !== 'voice').map(({ _id }) => _id)
  const lists = await Promise.allSettled(
    parents.map(parentId =>
      callContract(client, channel, 'listThreads', { serverId, parentId, includeArchived: true }),
    ),
  )
  const parent = parents.find((_, index) => {
    const list = lists[index]
    return list?.status === 'fulfilled' && list.value.items.some(thread => thread.id === id)
  })
  return parent === undefined ? undefined : { room: serverId, channelId: parent, thread: id }
}
