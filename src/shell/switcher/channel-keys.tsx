import { useShortcut } from '#kit/core/react/use-shortcut.ts'
import { useModulesConnection } from '#src/backend/modules/modules-live.tsx'
import { toPlaceId } from '#src/places/directory/place-id.ts'
import { markPlaceRead } from '#src/places/unread/mark-place-read.ts'
import { useMarkRead } from '#src/places/unread/use-mark-read.ts'

type ChannelKeysProps = {
  /** Channels or direct chats, as they are listed. */
  readonly channels: readonly string[]
  readonly unread: readonly string[]
  readonly channelId: string | undefined
  /** The open server, or `dm:<id>`. */
  readonly room: string | undefined
  readonly onGo: (id: string) => void
  /** Shows the newest messages. */
  readonly onJumpToPresent?: () => void
}

/** They work while somebody writes. What another handler has used is left alone, and so is all that leads nowhere. */
const quietly = { allowInInput: true, repeat: true, passive: true } as const

/** The keys that go from channel to channel, and that mark them read. */
export function ChannelKeys({ channels, unread, channelId, room, onGo, onJumpToPresent }: ChannelKeysProps) {
  const { client } = useModulesConnection()
  const markRead = useMarkRead()
  const go = (ids: readonly string[], step: 1 | -1) => (event: KeyboardEvent) => {
    const id = neighbour(ids, channelId, step)
    if (id === undefined) return
    event.preventDefault()
    onGo(id)
  }
  const unreadOnly = channels.filter(id => id === channelId || unread.includes(id))
  useShortcut('alt+up', go(channels, -1), quietly)
  useShortcut('alt+down', go(channels, 1), quietly)
  useShortcut('alt+shift+up', go(unreadOnly, -1), quietly)
  useShortcut('alt+shift+down', go(unreadOnly, 1), quietly)

  const markChannel = () => {
    if (channelId === undefined) return
    onJumpToPresent?.()
    markRead(toPlaceId(channelId, room))
  }
  const markRoom = () => {
    if (room === undefined) return
    void markPlaceRead(client, markRead, room).catch(() => {}) // what is unread still shows
  }
  useShortcut('escape', markChannel, quietly)
  useShortcut('shift+escape', markRoom, quietly)
  return null
}

/** The next one in a circle; nothing where that is the same one. From elsewhere it begins at the end it comes from. */
export function neighbour(ids: readonly string[], current: string | undefined, step: 1 | -1): string | undefined {
  const index = current === undefined ? -1 : ids.indexOf(current)
  const next = index < 0 ? ids.at(step > 0 ? 0 : -1) : ids[(index + step + ids.length) % ids.length]
  return next === current ? undefined : next
}
