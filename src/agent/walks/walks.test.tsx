import '#design/sheets.css'
import type { ReactNode } from 'react'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { DialogContent, DialogRoot } from '#kit/overlays/dialog/dialog-parts.tsx'
import { PopoverContent, PopoverRoot } from '#kit/overlays/popover/popover-parts.tsx'
import { InputRoot } from '#kit/text-entry/text-roots.tsx'
import { findConnection, loseConnection } from '#live/try-again.ts'
import type { Call, Walk } from '#modules/screen/data.ts'
import { render } from '#src/lib/testing/render.tsx'
import { fakeBackend } from '#src/records/testing/fake-backend.ts'
import { waitForFrames } from '../finding/agent-page.ts'
import { followers, followingState } from '../following/follow-stores.ts'
import { stopFollowing } from '../following/following.ts'
import { kickFollower, leadAsBot } from '../following/leading.ts'
import {
  append,
  botScreenSessions,
  screenAsks,
  screenSuggestions,
  screenUndoNotice,
} from '../screen-tool/screen-stores.ts'
import { BotScreenOverlay } from './bot-screen-overlay.tsx'
import { runBotScreenSessions } from './run-screen-sessions.ts'

vi.mock(import('../following/following.ts'), () => ({ stopFollowing: vi.fn(), resyncFollowing: vi.fn() }))
vi.mock(import('../following/leading.ts'), () => ({
  leadAsBot: vi.fn(),
  stopLeadingAsBot: vi.fn(),
  kickFollower: vi.fn(),
}))

const TOPIC = 'members:me:screens'
const at = (second: number) => new Date(Date.UTC(2026, 4, 3, 10, 0, second)).toISOString()
const walkOf = (id: string, state: Walk['state'], second = 0, more: Partial<Walk> = {}): Walk => ({
  id,
  state,
  placeId: 'dm:1',
  botId: `bot ${id}`,
  personId: 'me',
  askId: 'a',
  show: 'How to search',
  steps: 0,
  endsAt: at(300),
  createdAt: at(0),
  updatedAt: at(second),
  ...more,
})

const stops: (() => void)[] = []
beforeEach(() => document.documentElement.classList.add('reduce-motion'))
afterEach(() => {
  document.documentElement.classList.remove('reduce-motion')
  stops.splice(0).forEach(stop => stop())
  botScreenSessions.set([])
  screenUndoNotice.get()[0]?.dismiss()
})

/** Below the bars at the top of the window. */
const Below = ({ children }: { readonly children: ReactNode }) => <div style={{ marginTop: 200 }}>{children}</div>

/** Follows the walks of a person whose bots are called after their walks. */
async function start() {
  const backend = fakeBackend({
    'bot.get': () => {
      throw new Error('not yours')
    },
    'screen.get': () => {
      throw new Error('no such walk')
    },
    'screen.finish': () => null,
    'screen.stop': () => null,
    'screen.carryOn': () => null,
  })
  stops.push(runBotScreenSessions(backend, 'me'))
  let called = 0
  const hear = (event: string, payload: object) => backend.publish(TOPIC, event, payload)
  const ask = (walkId: string, kind: Call['kind'], input: unknown, more: Partial<Call> = {}) => {
    const id = `${performance.now()} ${called++}`
    hear('asked', { id, walkId, kind, input, state: 'waiting', ...more })
  }
  const sent = (command: string) => backend.inputs().filter((_, index) => backend.called()[index] === command)
  await expect.poll(backend.topics).toEqual([TOPIC])
  return { backend, hear, ask, sent }
}

const setName = (value: string) => ({ steps: [{ ref: 'Name', action: 'setValue', args: [value] }] })

test('a bot leads the person, who sees it, stops it and lets it carry on', async () => {
  await page.viewport(800, 600)
  render(<BotScreenOverlay />)
  const { hear, sent } = await start()
  hear('led', walkOf('a', 'live'))
  await expect.element(page.getByText('Your bot is guiding you')).toBeVisible()
  hear('moved', walkOf('a', 'ended', 1))
  await expect.element(page.getByText('Your bot stopped showing you around')).toBeVisible()
  await userEvent.click(page.getByRole('button', { name: 'Carry on with Your bot' }))
  await expect.poll(() => sent('screen.carryOn')).toMatchObject([{ id: 'a' }])

  hear('led', walkOf('b', 'live', 2))
  await userEvent.click(page.getByRole('button', { name: 'Stop Your bot' }))
  await expect
    .poll(() => sent('screen.stop'))
    .toMatchObject([{ id: 'b', requestId: expect.stringMatching(/^screen.stop:b:.{36}$/) }])
  hear('moved', walkOf('b', 'stopped', 3))
  await userEvent.click(page.getByRole('button', { name: 'Close' }))
  await expect.element(page.getByText('stopped showing you around')).not.toBeInTheDocument()
})

test('only what is done elsewhere than in the chat takes the screen over', async () => {
  render(
    <>
      <Below>
        <div data-slot="composer-dock">
          <input aria-label="Message" />
        </div>
        <input aria-label="Elsewhere" />
      </Below>
      <BotScreenOverlay />
    </>,
  )
  const { hear, sent } = await start()
  hear('led', walkOf('a', 'live'))
  await expect.element(page.getByText('Your bot is guiding you')).toBeVisible()
  await userEvent.click(page.getByLabelText('Message'))
  await userEvent.keyboard('hello')
  expect(sent('screen.stop')).toEqual([])
  await userEvent.keyboard('{Escape}')
  await expect.poll(() => sent('screen.stop')).toHaveLength(1)
  await userEvent.click(page.getByLabelText('Elsewhere'))
  await expect.poll(() => sent('screen.stop')).toHaveLength(2)
})

test('a call runs on a live walk of this person only, and is answered', async () => {
  render(<InputRoot aria-label="Name" />)
  await waitForFrames()
  const { hear, ask, sent } = await start()
  const name = page.getByLabelText('Name')

  hear('led', walkOf('theirs', 'live', 0, { personId: 'you' }))
  hear('moved', walkOf('over', 'stopped', 5))
  hear('stepped', walkOf('over', 'live', 4))
  for (const id of ['theirs', 'over', 'unknown']) ask(id, 'act', setName(id))
  hear('led', walkOf('a', 'live'))
  ask('a', 'act', setName('late'), { state: 'expired' })
  ask('a', 'act', setName('Scout'))
  await expect.poll(() => sent('screen.finish')).toHaveLength(1)
  await expect.element(name).toHaveValue('Scout')
  expect(sent('screen.finish')[0]).toMatchObject({ id: 'a', ok: true, result: expect.stringContaining('"ok":true') })
  expect(leadAsBot).toHaveBeenLastCalledWith('bot a', 'Your bot', 'Name')

  ask('over', 'suggest', { note: 'a name', changes: [{ ref: 'Name', value: 'Docs' }] })
  await expect.poll(() => screenSuggestions.get()).toHaveLength(1)
  expect(sent('screen.finish')).toHaveLength(1)
  screenSuggestions.get()[0]?.keep()
})

test('a call that comes again after the bot gave up is left, whatever the clock of this computer says', async () => {
  render(<InputRoot aria-label="Name" />)
  await waitForFrames()
  const { hear, ask, sent } = await start()
  hear('led', walkOf('a', 'live'))
  const early = { createdAt: new Date(Date.now() - 60_000).toISOString() }
  ask('a', 'act', setName('Clock ahead'), early)
  await expect.poll(() => sent('screen.finish')).toHaveLength(1)
  loseConnection()
  findConnection()
  ask('a', 'act', setName('Missed'), early)
  ask('a', 'suggest', { note: 'missed', changes: [{ ref: 'Name', value: 'Old' }] }, early)
  ask('a', 'read', {})
  await expect.poll(() => sent('screen.finish')).toHaveLength(2)
  await expect.element(page.getByLabelText('Name')).toHaveValue('Clock ahead')
})

test('what runs when the walk stops is called off and never answered', async () => {
  render(<InputRoot aria-label="Name" data-agent-confirm="Renames the server." />)
  await waitForFrames()
  const { hear, ask, sent } = await start()
  hear('led', walkOf('a', 'live'))
  ask('a', 'act', setName('Scout'))
  ask('a', 'read', {})
  await expect.poll(() => screenAsks.get()).toHaveLength(1)
  hear('moved', walkOf('a', 'stopped', 1))
  await expect.poll(() => screenAsks.get()).toEqual([])
  await expect.poll(() => botScreenSessions.get()[0]?.carryOn).toBeDefined()
  await waitForFrames()
  expect(sent('screen.finish')).toEqual([])
  await expect.element(page.getByLabelText('Name')).toHaveValue('')

  stops.splice(0).forEach(stop => stop())
  expect(botScreenSessions.get()).toEqual([])
})

test('asks and suggestions are answered one by one, which leaves the walk alone', async () => {
  render(<BotScreenOverlay />)
  const stop = vi.fn()
  botScreenSessions.set([{ id: 'a', bot: 'Scout', stop }])
  const answers: boolean[] = []
  const ask = (id: number, label: string | undefined, action: string) => {
    const answer = (isAllowed: boolean) => {
      answers.push(isAllowed)
      screenAsks.set(screenAsks.get().filter(one => one.id !== id))
    }
    append(screenAsks, { id, bot: 'Scout', sentence: 'Deletes it.', action, label, answer })
  }
  ask(1, 'Delete', 'press')
  ask(2, undefined, 'setValue')
  await expect.element(page.getByText('Scout wants to press “Delete”')).toBeVisible()
  await userEvent.click(page.getByRole('button', { name: 'Go ahead' }))
  await expect.element(page.getByText('Scout wants to change something')).toBeVisible()
  await userEvent.click(page.getByRole('button', { name: 'Not now' }))
  expect(answers).toEqual([true, false])

  const keep = vi.fn()
  screenSuggestions.set([{ id: 's', bot: 'Scout', note: '', count: 2, keep, revert: () => {} }])
  await expect.element(page.getByText('Scout suggests 2 changes')).toBeVisible()
  await userEvent.click(page.getByRole('button', { name: 'Keep' }))
  expect(keep).toHaveBeenCalledOnce()
  expect(stop).not.toHaveBeenCalled()
  screenSuggestions.set([])

  botScreenSessions.set([])
  ask(3, 'Merge', 'press')
  await expect.element(page.getByText('Scout wants to press “Merge”')).toBeVisible()
  await userEvent.keyboard('{Escape}')
  expect(answers).toEqual([true, false, false])
})

test('what a bot has changed is told above a dialog, and covers no list', async () => {
  screenUndoNotice.set([{ id: 'bots', bot: 'Scout', count: 2, details: [], undo: vi.fn(), dismiss: vi.fn() }])
  const { rerender } = render(<BotScreenOverlay />)
  const notice = page.getByText('Scout changed 2 things on your screen')
  const isOnTop = () => {
    const { x, y } = notice.element().getBoundingClientRect()
    return notice.element().contains(document.elementFromPoint(x + 5, y + 5))
  }
  const all = { position: 'fixed', inset: 0, width: '100vw', height: '100vh', transform: 'none' } as const
  const open = async (popup: ReactNode) => {
    rerender(
      <>
        <BotScreenOverlay />
        {popup}
      </>,
    )
    for (let frame = 0; frame < 5; frame++) await waitForFrames()
  }
  await open(
    <DialogRoot open>
      <DialogContent style={all} />
    </DialogRoot>,
  )
  expect(isOnTop()).toBe(true)
  await open(
    <PopoverRoot open>
      <PopoverContent style={all} />
    </PopoverRoot>,
  )
  expect(isOnTop()).toBe(false)
})

test('following is shown, and ends by Escape outside of text fields', async () => {
  followingState.set({ target: 'user:n', kind: 'user', id: 'n', name: 'Nora', status: 'live', drifted: true })
  followers.set([
    { id: 'm', name: 'Mara Lindqvist' },
    { id: 'i', name: 'Ida' },
  ])
  render(
    <>
      <Below>
        <input aria-label="Name" />
      </Below>
      <BotScreenOverlay />
    </>,
  )
  await expect.element(page.getByText('Following Nora · Looking around')).toBeVisible()
  await userEvent.click(page.getByRole('button', { name: 'Followed by 2 people' }))
  await userEvent.click(page.getByRole('button', { name: 'Stop Ida from following you' }))
  expect(kickFollower).toHaveBeenLastCalledWith('i')
  await userEvent.keyboard('{Escape}')
  await userEvent.click(page.getByLabelText('Name'))
  await userEvent.keyboard('{Escape}')
  expect(stopFollowing).not.toHaveBeenCalled()
  await userEvent.tab()
  await userEvent.keyboard('{Escape}')
  expect(stopFollowing).toHaveBeenCalledOnce()
  followingState.set(null)
  followers.set([])
})

test('pointers rise above what opens, and not above each other without end', async () => {
  const { host } = render(
    <>
      <BotScreenOverlay />
      <div popover="manual" data-testid="late" />
    </>,
  )
  const settle = async () => {
    for (let round = 0; round < 5; round++) await waitForFrames()
  }
  await settle() // the pointers themselves open too
  const opened: (EventTarget | null)[] = []
  const note = ({ target }: Event) => opened.push(target)
  document.addEventListener('toggle', note, { capture: true })
  const late = host.querySelector<HTMLElement>('[data-testid="late"]')
  late?.showPopover()
  await settle()
  document.removeEventListener('toggle', note, { capture: true })
  expect(opened[0]).toBe(late)
  expect(opened).toHaveLength(3)
})
