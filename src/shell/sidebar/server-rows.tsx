import type { ReactNode } from 'react'
import type { AvatarMember } from '#src/people/avatars/avatar-member.ts'
import { memberLook } from '#src/people/looks/member-look.ts'
import type { ChatNativeServer } from '#src/places/directory/chat-server.ts'
import type { PlaceMark } from '#src/places/marks/place-mark.ts'
import type { NotifyPrefs } from '#src/places/unread/use-notify-prefs.ts'
import { NotificationMenu } from '../place-menus/late-menus.ts'

/** A server as the sidebar lists it. */
export type ServerRow = AvatarMember & {
  readonly id: string
  /** Leads to where the person was last. */
  readonly href: string
  readonly mark?: PlaceMark
  readonly unread: boolean
  readonly muted: boolean
  /** The items of its context menu. */
  readonly menu: ReactNode
}

type Input = {
  readonly servers: readonly ChatNativeServer[]
  /** What is open counts as read. */
  readonly openRoom: string | undefined
  readonly unreadRooms: readonly string[]
  readonly notify: NotifyPrefs
  readonly hrefOf: (serverId: string) => string
}

export const serverRows = ({ servers, openRoom, unreadRooms, notify, hrefOf }: Input): ServerRow[] =>
  servers.map(({ _id: id, name, icon, mark }) => ({
    ...memberLook({ id, name }),
    ...(icon && { image: icon }),
    ...(mark && { mark }),
    id,
    href: hrefOf(id),
    unread: id !== openRoom && unreadRooms.includes(id),
    muted: notify.muted(id),
    menu: <NotificationMenu id={id} what="server" prefs={notify} room={id} />,
  }))
