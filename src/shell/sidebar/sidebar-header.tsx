import * as stylex from '@stylexjs/stylex'
import { type ReactNode, Suspense } from 'react'
import { MwPanelHeaderTitle } from '#design/frame/panel-header.tsx'
import { UnreadDot } from '#design/indicators/unread-dot.tsx'
import { MwSidebarCover } from '#design/sidebar/sidebar-cover.tsx'
import { MwSidebarHeader } from '#design/sidebar/sidebar.tsx'
import { useWindowChrome } from '../frame/window-chrome.ts'
import { ServerSwitchItems, TitleMenu } from '../place-menus/late-menus.ts'
import { ServerIcon } from './server-icon.tsx'
import type { ServerSwitchProps } from './server-switch-items.tsx'

export type SidebarHeaderProps = ServerSwitchProps & {
  readonly serverName: string
  /** The address of a picture behind the name. */
  readonly serverBanner?: string
  /** Draws the menu under the server's name with these items in it. Elsewhere they are the whole menu. */
  readonly serverMenu?: (navigation: ReactNode) => ReactNode
}

/** Where the person is, and the ways to other servers. */
export function SidebarHeader(props: SidebarHeaderProps & { readonly inWindow: boolean }) {
  const { serverName, serverBanner, serverMenu, inWindow, ...ways } = props
  const { servers, serverId, dmUnread } = ways
  const server = servers.find(({ id }) => id === serverId)
  // The system draws the window's buttons over this corner.
  const isWindowCorner = useWindowChrome().trafficLights && inWindow
  const items = <ServerSwitchItems {...ways} />
  return (
    <MwSidebarHeader
      data-window-drag={isWindowCorner ? '' : undefined}
      className={isWindowCorner ? besideButtons : undefined}
    >
      <MwSidebarCover src={serverBanner} />
      {server && <ServerIcon server={server} />}
      <Suspense fallback={<MwPanelHeaderTitle menu>{serverName}</MwPanelHeaderTitle>}>
        {serverMenu?.(items) ?? <TitleMenu title={serverName}>{items}</TitleMenu>}
      </Suspense>
      {(dmUnread > 0 || servers.some(({ unread }) => unread)) && <UnreadDot label="Unread messages" className={dot} />}
    </MwSidebarHeader>
  )
}

const styles = stylex.create({
  besideButtons: { paddingInlineStart: '5.5rem' },
  dot: { marginInlineStart: 'auto' },
})
const { className: besideButtons } = stylex.props(styles.besideButtons)
const { className: dot } = stylex.props(styles.dot)
