import { useCallback, useMemo } from 'react'
import { memberLook } from '#src/people/looks/member-look.ts'
import type { ChatNativeServer } from '#src/places/directory/chat-server.ts'
import { directChatLook } from '#src/places/directory/direct-chat-look.ts'
import type { ChatNativeDm } from '#src/places/directory/direct-chat.ts'
import { type ServerChannel, useAllChannels } from '#src/places/directory/use-all-channels.ts'
import { usePeople } from '#src/places/directory/use-people.ts'
import {
  QuickSwitcherDialog,
  type SwitcherAction,
  type SwitcherTarget,
} from '#src/places/finder/quick-switcher-dialog.tsx'

/** Where somebody wants to go. */
export type PlaceTarget =
  | { readonly kind: 'dm' | 'server' | 'person'; readonly id: string }
  | { readonly kind: 'channel'; readonly channel: ServerChannel }

type QuickSwitcherProps = {
  readonly servers: readonly ChatNativeServer[]
  readonly dms: readonly ChatNativeDm[]
  readonly unread: { readonly channels: readonly string[]; readonly rooms: readonly string[] }
  /** The open channel or direct chat. */
  readonly here: string | undefined
  readonly actions: readonly SwitcherAction[]
  readonly onGo: (target: PlaceTarget) => void
  readonly onPreload: (target: PlaceTarget) => void
  readonly onClose: () => void
}

/** Leads to all chats, channels, servers and people that there are for the person. */
export function QuickSwitcher({ servers, dms, unread, here, actions, onGo, onPreload, onClose }: QuickSwitcherProps) {
  const channels = useAllChannels()
  const people = usePeople()
  const failed = Object.entries({ channels, people }).filter(([, { data, error }]) => !data && error)
  const retry = () => failed.forEach(([, { refetch }]) => void refetch())

  const lists = useMemo(() => {
    const [unreadChannels, unreadRooms] = [new Set(unread.channels), new Set(unread.rooms)]
    const others = channels.data?.filter(({ _id }) => _id !== here) ?? []
    const place = ({ _id: id, name, server_name: server, mark }: ServerChannel) => ({ id, name, server, mark })
    const chatsWith = new Set(dms.flatMap(({ user, group }) => (group ? [] : user.id)))
    return {
      dms: unreadFirst(
        dms
          .filter(({ id }) => id !== here)
          .map(dm => ({ id: dm.id, member: directChatLook(dm), unread: unreadRooms.has(`dm:${dm.id}`) })),
      ),
      text: unreadFirst(
        others
          .filter(({ type }) => type !== 'voice')
          .map(channel => ({
            ...place(channel),
            forum: channel.type === 'forum',
            project: channel.bot_project,
            unread: unreadChannels.has(channel._id),
          })),
      ),
      voice: others.filter(({ type }) => type === 'voice').map(place),
      servers: unreadFirst(
        servers.map(({ _id: id, name, icon }) => ({
          id,
          member: { ...memberLook({ id, name }), ...(icon && { image: icon }) },
          unread: unreadRooms.has(id),
        })),
      ),
      people: (people.data ?? [])
        .filter(({ id }) => !chatsWith.has(id))
        .map(person => ({ id: person.id, member: memberLook(person) })),
    }
  }, [servers, dms, unread.channels, unread.rooms, here, channels.data, people.data])

  const withPlace = useCallback(
    (use: (target: PlaceTarget) => void) =>
      ({ kind, id }: SwitcherTarget) => {
        if (kind !== 'channel') return use({ kind, id })
        const channel = channels.data?.find(({ _id }) => _id === id)
        if (channel) use({ kind, channel })
      },
    [channels.data],
  )
  return (
    <QuickSwitcherDialog
      {...lists}
      actions={actions}
      loading={!channels.data || !people.data}
      failed={failed.length > 0 ? failed.map(([name]) => name).join(' and ') : undefined}
      retrying={failed.some(([, { fetching }]) => fetching)}
      onRetry={retry}
      onGo={useMemo(() => withPlace(onGo), [withPlace, onGo])}
      onPreload={useMemo(() => withPlace(onPreload), [withPlace, onPreload])}
      onClose={onClose}
    />
  )
}

const unreadFirst = <Entry extends { readonly unread: boolean }>(entries: readonly Entry[]): Entry[] =>
  entries.toSorted((a, b) => Number(b.unread) - Number(a.unread))
