import * as stylex from '@stylexjs/stylex'
import type { ReactNode } from 'react'
import { MwShellBar, MwShellCard, MwShellMain, MwShellRow } from '#design/frame/shell-panes.tsx'
import { MwShellSidebarPanel } from '#design/frame/shell-sidebar-panel.tsx'
import { MwShellSurface } from '#design/frame/shell-surface.tsx'
import { Shell } from '#design/frame/shell.tsx'
import { MwSidebar, MwSidebarFooter, MwSidebarNav } from '#design/sidebar/sidebar.tsx'
import { MwSidebarMenuItem } from '#design/sidebar/sidebar-menu-item.tsx'
import { MwSidebarMenu } from '#design/sidebar/sidebar-menu.tsx'
import { shownName } from '#src/people/looks/chat-person.ts'
import { ChannelListSkeleton } from '../place/channel-list-skeleton.tsx'
import { ChannelList } from '../place/channel-list.tsx'
import { PlaceRow } from '../place/place-row.tsx'
import { PlainSignIn } from '../signing-in/plain-sign-in.tsx'
import { setNavigationOpen, useNavigationOpen } from './panes.ts'
import { usePlaceWays } from './use-place-ways.ts'
import { useWorkspace, type HeaderSlots, type WorkspaceState } from './workspace-state.ts'

type WorkspaceFrameProps = { readonly children: (slots: HeaderSlots) => ReactNode }

/** The sidebar with the screen beside it. */
export function WorkspaceFrame({ children }: WorkspaceFrameProps) {
  const isOpen = useNavigationOpen()
  return (
    <Shell embedded sidebarOpen={isOpen} onSidebarOpenChange={setNavigationOpen}>
      <MwShellSurface flush>
        <MwShellRow>
          <MwShellSidebarPanel>
            <MwShellBar attached>
              <Places />
            </MwShellBar>
          </MwShellSidebarPanel>
          <MwShellCard>
            <MwShellMain className={main}>{children({})}</MwShellMain>
          </MwShellCard>
        </MwShellRow>
      </MwShellSurface>
    </Shell>
  )
}

function Places() {
  const workspace = useWorkspace()
  return workspace && <PlacesOf workspace={workspace} />
}

function PlacesOf({ workspace }: { readonly workspace: WorkspaceState }) {
  const { me, sid, cid, servers, server, dms, unreadRooms, unreadChannels } = workspace
  const ways = usePlaceWays(workspace)
  const rows = server?.channels.map(channel => ({
    ...channel,
    id: channel._id,
    unread: unreadChannels.includes(channel._id),
    ...(channel.type !== 'voice' && { href: ways.hrefOf(server._id, channel._id) }),
  }))
  return (
    <MwSidebar aria-label="Places" fluid>
      <MwSidebarNav aria-label="Places">
        <MwSidebarMenu>
          {[{ _id: 'dms', name: 'Direct messages' }, ...servers].map(({ _id: id, name }) => (
            <MwSidebarMenuItem key={id}>
              <PlaceRow
                href={ways.hrefOf(id)}
                isActive={id === sid}
                unread={unreadRooms.includes(id)}
                onSelect={() => ways.onServer(id)}
                onPreload={() => ways.onPreloadServer(id)}
              >
                {name}
              </PlaceRow>
            </MwSidebarMenuItem>
          ))}
        </MwSidebarMenu>
        {rows && <ChannelList {...ways} channels={rows} activeId={cid} onSelect={ways.onChannel} sections cards={{}} />}
        {sid !== 'dms' && !rows && <ChannelListSkeleton />}
        {sid === 'dms' && (
          <MwSidebarMenu>
            {dms?.map(({ id, user }) => (
              <MwSidebarMenuItem key={id}>
                <PlaceRow isActive={id === cid} onSelect={() => ways.onDm(id)} onPreload={() => ways.onPreloadDm(id)}>
                  {shownName(user)}
                </PlaceRow>
              </MwSidebarMenuItem>
            ))}
          </MwSidebarMenu>
        )}
      </MwSidebarNav>
      <MwSidebarFooter>
        {shownName(me)}
        {me.isGuest && <PlainSignIn />}
      </MwSidebarFooter>
    </MwSidebar>
  )
}

const styles = stylex.create({ main: { display: 'flex', flexDirection: 'column' } })
const { className: main } = stylex.props(styles.main)
