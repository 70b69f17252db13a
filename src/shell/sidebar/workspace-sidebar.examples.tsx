import type { ReactNode } from 'react'
import { Button } from '#design/button/button.tsx'
import { MwRow } from '#design/layout/stacks.tsx'
import { MwSidebar } from '#design/sidebar/sidebar.tsx'
import { MenuTrigger } from '#kit/menus/menu/menu-parts.tsx'
import { MenuRoot } from '#kit/menus/menu/menu-root.tsx'
import { initialShellState } from '#bridge/shell-state.ts'
import { memberLook } from '#src/people/looks/member-look.ts'
import { windowChrome, WindowChromeContext } from '../frame/window-chrome.ts'
import { AccountBar } from './account-bar.tsx'
import { BuiltInPages } from './built-in-pages.tsx'
import { DirectMessageList } from './direct-message-list.tsx'
import { ServerMenu } from './server-menu.tsx'
import { StatusMenu } from './status-menu.tsx'

const nothing = () => {}
const person = (name: string, extra = {}) => memberLook({ id: name, name }, extra)
const chat = { href: '#chat', unread: false, muted: false }

const column = (label: string, children: ReactNode) => (
  <div style={{ width: 244 }}>
    <MwSidebar fluid aria-label={label}>
      {children}
    </MwSidebar>
  </div>
)
const chats = {
  findKeys: '⌘ K',
  onSelect: nothing,
  onPreload: nothing,
  onBot: nothing,
  onNew: nothing,
  onFind: nothing,
  onFriends: nothing,
}
const status = { status: 'idle', onStatus: nothing, onCustomStatus: nothing, onEditProfile: nothing } as const
const server = {
  name: 'The harbour of all the boats that come in late',
  onInvite: nothing,
  onCreateChannel: nothing,
  onCreateCategory: nothing,
  onPeople: nothing,
  onSettings: nothing,
  onLeave: nothing,
}

export const examples = {
  'direct chats': (
    <MwRow align="start" gap={8}>
      {column(
        'Chats',
        <DirectMessageList
          {...chats}
          activeId="2"
          dms={[
            { ...chat, id: '1', member: person('Mara Lindqvist', { online: true }), unread: true },
            { ...chat, id: '2', member: person('Jonas Weber with a very long name') },
            { ...chat, id: '3', member: person('Lisbon trip'), mark: { icon: 'rocket', color: 'teal' } },
          ]}
          bots={[{ id: 'b', member: { name: 'Tide', bot: true }, where: '#forecasts · Harbour' }]}
        />,
      )}
      {/* A muted row is weak on purpose. */}
      <div data-preview="muted">
        {column(
          'A muted chat',
          <DirectMessageList
            {...chats}
            dms={[{ ...chat, id: '1', member: { name: 'Scout', bot: true }, muted: true }]}
          />,
        )}
      </div>
      {column('No chats', <DirectMessageList {...chats} dms={[]} friendsLabel="Home" />)}
    </MwRow>
  ),
  'the server’s own pages': column(
    'Pages',
    <BuiltInPages
      changes={{ href: '#changes', unread: true, attentionCount: 3 }}
      health={{ href: '#health', tone: 'warning', detail: 'Slow answers since 14:05' }}
      devTools={{ open: true, overrides: 2, onOpen: nothing }}
      onSelect={nothing}
      onPreload={nothing}
    />,
  ),
  'the person': (
    <WindowChromeContext value={{ ...windowChrome(initialShellState), separateTitleBar: false }}>
      {/* Its name says what it opens; what stands in it is its description. */}
      <div data-preview="named">
        {column(
          'Account',
          <AccountBar me={person('Mara Lindqvist', { online: true })} status="Out on the water until Friday" />,
        )}
      </div>
    </WindowChromeContext>
  ),
}

export const coveringExamples = {
  'status menu': (
    <MenuRoot defaultOpen>
      <MenuTrigger render={<Button variant="outline" />}>Mara</MenuTrigger>
      <StatusMenu {...status} custom="Out on the water" />
    </MenuRoot>
  ),
  'an owner’s menu': <ServerMenu {...server} owner admin settingsShortcut="⌘⇧," defaultOpen />,
  'a member’s menu': <ServerMenu {...server} owner={false} admin={false} defaultOpen />,
}
