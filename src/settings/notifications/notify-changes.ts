import type { ChatNativeDm } from '#src/places/directory/direct-chat.ts'
import type { ServerView } from '#src/places/directory/use-server-view.ts'
import { muteEnd } from '#src/places/unread/notification-menu.tsx'
import type { NotifyLevel, NotifyPrefs } from '#src/places/unread/use-notify-prefs.ts'

/** A place that tells less than all of its messages. */
export type NotifyChange = {
  readonly id: string
  readonly kind: 'server' | 'channel' | 'voice' | 'dm'
  readonly name: string
  readonly where?: string
  /** Only while it is muted, in milliseconds. */
  readonly mutedUntil?: number
  readonly level?: NotifyLevel
}

type KnownPlaces = {
  readonly servers: readonly { readonly _id: string; readonly name: string }[]
  /** The open one. */
  readonly server?: Pick<ServerView, 'name'> & {
    readonly channels: readonly Pick<ServerView['channels'][number], '_id' | 'name' | 'type'>[]
  }
  readonly dms?: readonly Pick<ChatNativeDm, 'id' | 'user'>[]
}

export function notifyChanges({ all, muted, until }: NotifyPrefs, places: KnownPlaces): readonly NotifyChange[] {
  if (!all) return []
  return [...new Set([...all.muted.keys(), ...all.levels.keys()])]
    .map(id => ({
      id,
      ...nameOf(id, places),
      mutedUntil: muted(id) ? until(id) : undefined,
      level: all.levels.get(id),
    }))
    .filter(({ mutedUntil, level }) => mutedUntil !== undefined || isTurnedDown(level))
}

function nameOf(id: string, { servers, server, dms }: KnownPlaces): Pick<NotifyChange, 'kind' | 'name' | 'where'> {
  const known = servers.find(({ _id }) => _id === id)
  if (known) return { kind: 'server', name: known.name }
  const channel = server?.channels.find(({ _id }) => _id === id)
  if (channel) {
    const kind = channel.type === 'voice' ? 'voice' : 'channel'
    return { kind, name: channel.name, where: server?.name }
  }
  const dm = dms?.find(chat => chat.id === id)
  if (dm) return { kind: 'dm', name: dm.user.display ?? dm.user.name }
  return { kind: 'channel', name: 'A channel or thread', where: 'In another server' }
}

const notifyLevelWords: Readonly<Record<NotifyLevel, string>> = {
  all: 'all messages',
  mentions: 'only @mentions',
  none: 'nothing',
}

export const isTurnedDown = (level: NotifyLevel | undefined): level is 'mentions' | 'none' =>
  level !== undefined && level !== 'all'

export const notifyChangeLine = ({ where, mutedUntil, level }: NotifyChange): string =>
  [where, mutedUntil !== undefined && `muted ${muteEnd(mutedUntil)}`, isTurnedDown(level) && notifyLevelWords[level]]
    .filter(Boolean)
    .join(' · ')
