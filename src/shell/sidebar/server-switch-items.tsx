import * as stylex from '@stylexjs/stylex'
import { useState } from 'react'
import { MwIcon } from '#design/icons/icon.tsx'
import { SmallBadge } from '#design/indicators/badge.tsx'
import { UnreadDot } from '#design/indicators/unread-dot.tsx'
import { MwMenuContent, MwMenuItem, MwMenuSectionLabel, MwMenuSeparator } from '#design/menus/menu.tsx'
import { opacityTokens } from '#design/tokens/tokens.stylex.ts'
import { textEmphasis } from '#design/type/text-styles.ts'
import { createController } from '#kit/core/declaring/controller.ts'
import { MenuContextTrigger, MenuGroup } from '#kit/menus/menu/menu-parts.tsx'
import { MenuRoot } from '#kit/menus/menu/menu-root.tsx'
import { ServerIcon } from './server-icon.tsx'
import type { ServerRow } from './server-rows.tsx'

export type ServerSwitchProps = {
  readonly servers: readonly ServerRow[]
  /** The open server, or "dms". */
  readonly serverId?: string
  /** How many direct chats are unread. */
  readonly dmUnread: number
  readonly onServer: (serverId: string) => void
  readonly onPreloadServer: (serverId: string) => void
  readonly onCreateServer?: () => void
}

/** The menu items that lead to the other servers, and to the direct chats. */
export function ServerSwitchItems(props: ServerSwitchProps) {
  const { servers, serverId, dmUnread, onServer, onPreloadServer, onCreateServer } = props
  // The menu of a row stands outside of it: inside, the row would be an item of its own menu.
  const [rowMenu] = useState(() => createController())
  const leadsTo = (id: string) => ({
    'aria-current': id === serverId ? ('page' as const) : undefined,
    onPointerEnter: () => onPreloadServer(id),
    onFocus: () => onPreloadServer(id),
    onSelect: () => onServer(id),
  })
  const nameOf = (id: string) => (id === serverId ? currentName : otherName)
  return (
    <>
      <MenuGroup>
        <MwMenuSectionLabel>Switch server</MwMenuSectionLabel>
        <MwMenuItem {...leadsTo('dms')}>
          <MwIcon name="message" />
          <span className={nameOf('dms')}>Direct messages</span>
          {dmUnread > 0 && <SmallBadge variant="primary">{dmUnread} unread</SmallBadge>}
        </MwMenuItem>
        {servers.map(server => (
          <MwMenuItem
            key={server.id}
            {...leadsTo(server.id)}
            className={server.muted ? muted : undefined}
            render={item => <MenuContextTrigger {...item} controller={rowMenu} payload={server.id} />}
          >
            <ServerIcon server={server} {...stylex.props(styles.icon)} />
            <span className={nameOf(server.id)}>{server.name}</span>
            {server.unread && <UnreadDot />}
          </MwMenuItem>
        ))}
      </MenuGroup>
      {onCreateServer && (
        <>
          <MwMenuSeparator />
          <MwMenuItem onSelect={onCreateServer}>
            <MwIcon name="plus" />
            Create or join a server
          </MwMenuItem>
        </>
      )}
      <MenuRoot controller={rowMenu}>
        <MwMenuContent>{({ payload }) => servers.find(({ id }) => id === payload)?.menu}</MwMenuContent>
      </MenuRoot>
    </>
  )
}

const styles = stylex.create({
  name: { flexGrow: 1, minWidth: 0, overflow: 'hidden', textOverflow: 'ellipsis', whiteSpace: 'nowrap' },
  // As wide as the icons of the other items.
  icon: { marginInline: '-4px' },
  muted: { opacity: opacityTokens.contentDisabled },
})
const { className: otherName } = stylex.props(styles.name)
const { className: currentName } = stylex.props(styles.name, textEmphasis)
const { className: muted } = stylex.props(styles.muted)
