import '#design/sheets.css'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { MwShellHeader } from '#design/frame/shell-header.tsx'
import { checkExamples } from '#design/testing/check-examples.tsx'
import { initialShellState } from '#bridge/shell-state.ts'
import {
  bindPreferences,
  defaultPreferences,
  getPreferences,
  patchPreferences,
} from '#src/host/preferences/preferences.ts'
import { render } from '#src/lib/testing/render.tsx'
import { memberLook } from '#src/people/looks/member-look.ts'
import { windowChrome, WindowChromeContext } from '../frame/window-chrome.ts'
import type { ChannelRow } from '../place/channel-row.ts'
import { showPanes } from '../workspace/panes.ts'
import { botRows } from './direct-chat-sidebar.tsx'
import * as sidebarExamples from './workspace-sidebar.examples.tsx'
import { WorkspaceSidebar, type WorkspaceSidebarProps } from './workspace-sidebar.tsx'

const save = vi.fn()
beforeEach(async () => {
  bindPreferences({ watch: () => () => {}, save })
  patchPreferences(defaultPreferences)
  save.mockClear()
  await page.viewport(1280, 800)
})
afterEach(() => page.viewport(414, 896))

const channel = (id: string, more: Partial<ChannelRow> = {}): ChannelRow => ({
  id,
  _id: id,
  server_id: 's1',
  name: id,
  type: 'text',
  ...more,
})
const server = (id: string, unread = false) => ({
  ...memberLook({ id, name: id }),
  id,
  href: `#${id}`,
  unread,
  muted: false,
  menu: null,
})

function open(more: Partial<WorkspaceSidebarProps> = {}, trafficLights = false) {
  const onChannel = vi.fn()
  const props: WorkspaceSidebarProps = {
    me: { id: 'me', ...memberLook({ id: 'me', name: 'Mara' }) },
    people: { members: [{ ...memberLook({ id: 'ana', name: 'Ana' }), id: 'ana' }] },
    project: false,
    servers: [server('s1'), server('s2')],
    serverId: 's1',
    serverName: 'Harbour',
    dmUnread: 0,
    onServer: vi.fn(),
    onPreloadServer: vi.fn(),
    channels: [channel('general'), channel('plans'), channel('lounge', { type: 'voice' })],
    channelId: 'general',
    onChannel,
    onPreloadChannel: vi.fn(),
    lasts: true,
    children: ({ leading, trailing }) => (
      <header>
        {leading}
        {trailing}
      </header>
    ),
    ...more,
  }
  const frame = (next: Partial<WorkspaceSidebarProps>) => (
    <WindowChromeContext value={{ ...windowChrome(initialShellState), trafficLights }}>
      <div style={{ height: '100dvh' }}>
        <WorkspaceSidebar {...props} {...next} />
      </div>
    </WindowChromeContext>
  )
  const { rerender } = render(frame({}))
  return { onChannel, change: (next: Partial<WorkspaceSidebarProps>) => rerender(frame(next)) }
}
const button = (name: string) => page.getByRole('button', { name, exact: true })

test('everybody can use its parts', () => checkExamples(sidebarExamples))

test('the title leads to other servers, and says that something there is unread', async () => {
  const onServer = vi.fn()
  const { change } = open({ onServer })
  const dot = page.getByText('Unread messages')
  expect(dot.query()).toBeNull()
  change({ onServer, dmUnread: 3 })
  await expect.element(dot).toBeInTheDocument()
  await userEvent.click(button('Harbour'))
  await expect.element(page.getByRole('menuitem', { name: 's1' })).toHaveAttribute('aria-current', 'page')
  await userEvent.click(page.getByRole('menuitem', { name: 'Direct messages 3 unread' }))
  await expect.poll(() => onServer.mock.calls).toEqual([['dms']])
})

test('a server’s row has a menu of its own', async () => {
  const notify = <div role="menuitem">Mute s2</div>
  open({ servers: [server('s1'), { ...server('s2'), menu: notify }] })
  await userEvent.click(button('Harbour'))
  await userEvent.click(page.getByRole('menuitem', { name: 's2' }), { button: 'right' })
  await expect.element(page.getByRole('menuitem', { name: 'Mute s2' })).toBeVisible()
})

test('a section is closed in its own server, and kept unless the layout is somebody else’s', async () => {
  const { change } = open()
  await userEvent.click(button('Voice channels'))
  await expect.element(button('lounge')).not.toBeInTheDocument()
  expect(save.mock.calls).toEqual([[{ foldedCategories: ['s1/#voice'] }]])
  change({ serverId: 's2' })
  await expect.element(button('lounge')).toBeVisible()
  change({ lasts: false })
  await userEvent.click(button('Voice channels'))
  await userEvent.click(button('Members'))
  await expect.element(page.getByRole('group', { name: 'Members and bots' })).not.toBeInTheDocument()
  expect([getPreferences().showMembers, save.mock.calls.length]).toEqual([false, 1])
})

test.each([
  { width: 1280, members: true, rail: true },
  { width: 1000, members: false, rail: false },
])('a window of $width pixels has room for members: $members', async ({ width, members, rail }) => {
  await page.viewport(width, 700)
  open()
  await expect.element(page.getByRole('complementary', { name: 'Places' })).toBeVisible()
  expect(button('Members').query() !== null).toBe(members)
  expect(page.getByRole('group', { name: 'Members and bots' }).query() !== null).toBe(rail)
})

test('in a narrow window the channels open in a dialog, which closes when one is chosen', async () => {
  await page.viewport(600, 700)
  const inboxMention = { mentioned: true, attention: false }
  const { onChannel, change } = open({ inboxMention })
  const channels = page.getByRole('dialog', { name: 'Channels' })
  const opener = button('Open the channel list, you were mentioned')
  await userEvent.click(opener)
  await userEvent.click(channels.getByRole('button', { name: 'plans' }))
  await expect.element(channels).not.toBeInTheDocument()
  expect(onChannel.mock.calls).toEqual([['plans']])

  await userEvent.click(opener)
  await expect.element(channels).toBeVisible()
  change({ inboxMention, channelId: 'plans' })
  await expect.element(channels).not.toBeInTheDocument()
  change({ inboxMention, channelId: 'general' })
  expect(channels.query()).toBeNull()
})

test('without a sidebar, the header begins beside the buttons that macOS draws there', async () => {
  open({ children: ({ leading }) => <MwShellHeader placement="flow">{leading}</MwShellHeader> }, true)
  const startOf = (name: string) => button(name).element().getBoundingClientRect().left
  showPanes({ navigationOpen: false })
  await expect.poll(() => startOf('Show the sidebar')).toBeGreaterThan(70)
  showPanes({ navigationOpen: true })
  await page.viewport(600, 700)
  await expect.poll(() => startOf('Open the channel list')).toBeGreaterThan(70)
})

test('what stands beside the screen takes its place where there is no room for both', async () => {
  const { change } = open({ aside: <p>Thread</p> })
  await expect.element(page.getByRole('separator', { name: 'Resize the side panel' })).toBeInTheDocument()
  await page.viewport(1000, 700)
  const isCovered = () => document.querySelector('main')?.inert
  await expect.poll(isCovered).toBe(true)
  await expect.element(page.getByText('Thread')).toBeVisible()
  change({ aside: undefined })
  await expect.poll(isCovered).toBe(false)
})

test('bots that read the same are listed once', () => {
  const bot = (id: string, name: string, home: string) => ({ id, name, home }) as Parameters<typeof botRows>[0][number]
  const bots = [bot('1', 'Tide', 'c1'), bot('2', 'Tide', 'c1'), bot('3', 'Tide', 'server:s1'), bot('4', 'Tide', 'd1')]
  const rows = botRows(bots, [{ _id: 'c1', name: 'app', server_name: 'Harbour' }], [{ _id: 's1', name: 'Harbour' }])
  expect(rows.map(({ id, where }) => `${id} ${where}`)).toEqual(['1 #app · Harbour', '3 Harbour', '4 Direct messages'])
})
