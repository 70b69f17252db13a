import * as stylex from '@stylexjs/stylex'
import type { ReactNode } from 'react'
import { MwShellBar, MwShellCard, MwShellMain, MwShellRow } from '#design/frame/shell-panes.tsx'
import { MwShellSidebarPanel } from '#design/frame/shell-sidebar-panel.tsx'
import { MwShellSurface } from '#design/frame/shell-surface.tsx'
import { Shell } from '#design/frame/shell.tsx'
import {
  MwSidebar,
  MwSidebarFooter,
  MwSidebarGroup,
  MwSidebarGroupLabel,
  MwSidebarNav,
} from '#design/sidebar/sidebar.tsx'
import { MwSidebarMenuItem } from '#design/sidebar/sidebar-menu-item.tsx'
import { MwSidebarMenu, MwSidebarMenuButton } from '#design/sidebar/sidebar-menu.tsx'
import { useNavigateTo } from '#src/navigation/navigation.ts'
import { shownName } from '#src/people/looks/chat-person.ts'
import { PlainSignIn } from '../signing-in/plain-sign-in.tsx'
import { setNavigationOpen, useNavigationOpen } from './panes.ts'
import { useWorkspace, type HeaderSlots } from './workspace-state.ts'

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
  if (!workspace) return null
  const { me, sid, cid, servers, server, dms } = workspace
  const places =
    sid === 'dms'
      ? dms?.map(({ id, user }) => ({ id, name: shownName(user) }))
      : server?.channels.filter(({ type }) => type !== 'voice').map(({ _id, name }) => ({ id: _id, name }))
  return (
    <MwSidebar aria-label="Places" fluid>
      <MwSidebarNav aria-label="Places">
        <List
          label="Servers"
          path="/channels"
          active={sid}
          items={[{ id: 'dms', name: 'Direct messages' }, ...servers.map(({ _id, name }) => ({ id: _id, name }))]}
        />
        <List label={server?.name ?? 'Chats'} path={`/channels/${sid}`} active={cid} items={places ?? []} />
      </MwSidebarNav>
      <MwSidebarFooter>
        {shownName(me)}
        {me.isGuest && <PlainSignIn />}
      </MwSidebarFooter>
    </MwSidebar>
  )
}

type ListProps = {
  readonly label: string
  readonly path: string
  readonly active?: string
  readonly items: readonly { readonly id: string; readonly name: string }[]
}

function List({ label, path, active, items }: ListProps) {
  const navigateTo = useNavigateTo()
  return (
    <MwSidebarGroup>
      <MwSidebarGroupLabel>{label}</MwSidebarGroupLabel>
      <MwSidebarMenu>
        {items.map(({ id, name }) => (
          <MwSidebarMenuItem key={id}>
            <MwSidebarMenuButton
              isActive={id === active}
              aria-current={id === active ? 'page' : undefined}
              onClick={() => navigateTo(`${path}/${id}`)}
            >
              {name}
            </MwSidebarMenuButton>
          </MwSidebarMenuItem>
        ))}
      </MwSidebarMenu>
    </MwSidebarGroup>
  )
}

const styles = stylex.create({ main: { display: 'flex', flexDirection: 'column' } })
const { className: main } = stylex.props(styles.main)
