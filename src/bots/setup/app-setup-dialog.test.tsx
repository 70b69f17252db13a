import '#design/sheets.css'
import { RouterContextProvider } from '@tanstack/react-router'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import type { Bot } from '#modules/bot/data.ts'
import { sampleBot } from '#modules/testing/sample-rows.ts'
import { FakeModules } from '#src/backend/modules/testing/fake-modules.tsx'
import { getDraft, setDraft } from '#src/host/drafts/drafts.ts'
import { savePreferences } from '#src/host/preferences/preferences.ts'
import { render } from '#src/lib/testing/render.tsx'
import { routerAt } from '#src/navigation/testing/router-at.ts'
import { fakeBackend } from '#src/records/testing/fake-backend.ts'
import { AppSetupDialog } from './app-setup-dialog.tsx'

beforeEach(() => savePreferences({ reduceMotion: true }))
afterEach(() => {
  vi.restoreAllMocks()
  setDraft('c1', '')
})

const at = (day: number) => `2026-01-0${day}T00:00:00.000Z`
const made = (id: string, name: string, day: number) =>
  sampleBot(id, { name, placeId: 'channel:c1', makerId: 'me', createdAt: at(day), updatedAt: at(day) })

/** A setup that answers each message by what the given function does, and then is idle. */
function open(answer: (bots: Bot[]) => unknown, bots: Bot[] = [], edited?: Bot, from = 'c1') {
  const lines: object[] = []
  const calls: string[] = []
  const places = new Set<unknown>()
  vi.spyOn(window, 'fetch').mockImplementation(async (address, init) => {
    const request = new Request(address, init)
    const command = request.url.slice(request.url.lastIndexOf('/') + 1)
    const input = (await request.json()) as {
      from?: number
      text: string
      messageId: string
      setup: { placeId?: string }
    }
    if (command !== 'events') calls.push(command)
    places.add(input.setup.placeId)
    if (command === 'send') {
      const { text, messageId } = input
      await answer(bots)
      lines.push({ type: 'message', at: at(9), by: 'me', text, messageId })
      lines.push({ type: 'text', at: at(9), text: 'Well then.' })
      if (text !== 'Take your time') lines.push({ type: 'idle', at: at(9) })
    }
    const said = command === 'events' ? lines.slice(input.from).map(line => `${JSON.stringify(line)}\n`) : []
    return new Response(said.join(''))
  })
  const backend = fakeBackend({ 'bot.list': () => ({ items: [...bots] }) })
  const router = routerAt('/')
  const onMade = vi.fn()
  const onClose = vi.fn()
  const bot = edited && { id: edited.id, name: edited.name, prompt: edited.job }
  render(
    <RouterContextProvider router={router}>
      <FakeModules backend={backend} viewerId="me">
        <AppSetupDialog
          meId="me"
          server={{ _id: 's1', channels: [{ _id: 'c1', name: 'general' }] }}
          from={from}
          bot={bot}
          onMade={onMade}
          onClose={onClose}
        />
      </FakeModules>
    </RouterContextProvider>,
  )
  return { onMade, onClose, calls, places, path: () => router.state.location.pathname }
}

test('an idea becomes a bot, which is greeted after what was written there', async () => {
  setDraft('c1', 'Half a thought')
  const { path, onMade, onClose, calls } = open(bots => bots.push(made('new', 'Quip', 3)), [made('old', 'Old', 2)])
  await userEvent.click(page.getByRole('button', { name: 'Post a trivia question every evening' }))
  await expect.poll(path, { timeout: 9000 }).toBe('/channels/s1/c1')
  expect(getDraft('c1')).toBe('Half a thought [@Quip](bot:new) ')
  expect(calls).toEqual(['start', 'send'])
  expect(onMade).toHaveBeenCalledOnce()
  expect(onClose).toHaveBeenCalledOnce()
})

test.each([
  ['c1', 'channel:c1'],
  ['dm:d1', 'dm:d1'],
])('from %s it makes a bot for %s', async (from, placeId) => {
  const { places } = open(() => {}, [], undefined, from)
  await userEvent.click(page.getByRole('button', { name: 'Post a trivia question every evening' }))
  await expect.poll(() => [...places]).toEqual([placeId])
})

test('whoever is still writing when the bot is there ends the sentence in the setup', async () => {
  open(bots => bots.push(made('new', 'Quip', 3)))
  const field = page.getByLabelText('Message @Setup')
  const idea = page.getByRole('button', { name: 'Post a trivia question every evening' })
  await userEvent.fill(field, 'And make it')
  const writing = setInterval(() => document.execCommand('insertText', false, ' sing'), 200)
  ;(idea.element() as HTMLElement).click()
  await expect.element(page.getByText('Well then.')).toBeVisible()
  await new Promise(resolve => setTimeout(resolve, 500))
  await expect.element(field).toHaveFocus()
  clearInterval(writing)
  await expect.element(page.getByLabelText('Name')).toHaveValue('Quip')
})

test('a setup that only asks something shows no bot, not even an old one', async () => {
  open(() => {}, [made('old', 'Old', 2)])
  await userEvent.fill(page.getByLabelText('Message @Setup'), 'Help')
  await userEvent.click(page.getByRole('button', { name: 'Send' }))
  await expect.element(page.getByText('Well then.')).toBeVisible()
  expect(document.querySelector('[data-slot="bot-draft"]')).toBe(null)
})

test('closing it ends what the setup still does', async () => {
  const { calls, onMade, onClose } = open(() => {})
  await userEvent.fill(page.getByLabelText('Message @Setup'), 'Take your time')
  await userEvent.click(page.getByRole('button', { name: 'Send' }))
  await expect.element(page.getByRole('button', { name: 'Stop' })).toBeVisible()
  await expect.element(page.getByText('Well then.')).toBeVisible()
  await userEvent.click(page.getByRole('button', { name: 'Close' }))
  expect(calls).toEqual(['start', 'send', 'stop'])
  expect(onMade).not.toHaveBeenCalled()
  expect(onClose).toHaveBeenCalledOnce()
})

test('closing it also ends what the setup has yet to hear of', async () => {
  const { promise, resolve } = Promise.withResolvers()
  const { calls } = open(() => promise)
  await userEvent.fill(page.getByLabelText('Message @Setup'), 'Take your time')
  await userEvent.click(page.getByRole('button', { name: 'Send' }))
  await expect.element(page.getByRole('button', { name: 'Stop' })).toBeVisible()
  await userEvent.click(page.getByRole('button', { name: 'Close' }))
  expect(calls).toEqual(['start', 'send'])
  resolve(undefined)
  await expect.poll(() => calls).toEqual(['start', 'send', 'stop'])
})

test('changing a bot leaves the composer alone', async () => {
  const old = made('b', 'Quip', 2)
  const change = (bots: Bot[]) => void (bots[0] = { ...old, job: 'Sings', updatedAt: at(4) })
  const { path } = open(change, [old], old)
  await userEvent.fill(page.getByLabelText('Message @Setup'), 'Sing')
  await userEvent.click(page.getByRole('button', { name: 'Send' }))
  await expect.element(page.getByLabelText('Job'), { timeout: 9000 }).toHaveValue('Sings')
  await expect.poll(path).toBe('/channels/s1/c1')
  expect(getDraft('c1')).toBe('')
})
