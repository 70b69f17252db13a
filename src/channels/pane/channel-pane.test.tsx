import { beforeEach, expect, test, vi } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { prepareAnnouncers } from '#kit/collections/announcer.ts'
import { defaultToaster } from '#kit/overlays/toast/toaster.ts'
import type { Ask } from '#modules/ask/data.ts'
import { sampleBot, sampleChat } from '#modules/testing/sample-rows.ts'
import { fakePlaces } from '../testing/fake-places.ts'
import { openPane } from '../testing/open-pane.tsx'
import { addressed } from './channel-pane.tsx'

vi.mock(import('#src/backend/backend.ts'), async original => ({ ...(await original()), currentProfileId: () => 'me' }))
beforeEach(() => defaultToaster.dismiss())

const at = '2026-05-03T08:00:00.000Z'
const question: Ask = {
  id: 'a1',
  askedBy: { kind: 'bot', id: 'bot1' },
  placeId: 'c1',
  request: 'Go on?',
  options: [{ value: 'yes', label: 'Yes' }],
  state: 'waiting',
  createdAt: at,
  updatedAt: at,
}
const general = { channel: { _id: 'c1', name: 'general' } }

test('what somebody writes stands in the list, and is stored', async () => {
  const places = fakePlaces()
  places.fill('channel:c1', 3)
  const { host } = openPane(places, general)
  await expect.element(page.getByText('Message 3')).toBeVisible()
  await userEvent.click(page.getByRole('textbox', { name: 'Message #general' }))
  await userEvent.keyboard('Hello{Enter}')
  await expect.element(page.getByRole('log').getByText('Hello')).toBeVisible()
  await expect.poll(() => places.messages('channel:c1').at(-1)?.text).toBe('Hello')
  expect(host.querySelectorAll('[role=log]')).toHaveLength(1)
})

test('a question waits in its place, and shows its answer there, also when the latest ones are others', async () => {
  const places = fakePlaces()
  places.fill('channel:c1', 3)
  const later = (id: string, request: string): Ask => ({
    ...question,
    id,
    request,
    createdAt: '2026-05-03T09:00:00.000Z',
  })
  const asks = [question, later('a2', 'Erased meanwhile?')]
  places.answers['ask.get'] = ({ id }) => asks.find(ask => ask.id === id)
  places.answers['ask.listForPlace'] = ({ closed }) =>
    closed ? asks.slice(1) : asks.filter(({ state }) => state === 'waiting')
  places.answers['ask.answer'] = () => {
    const answered: Ask = { ...question, state: 'answered', answer: { by: 'ana', values: ['yes'], at } }
    asks.splice(0, 2, answered, later('a3', 'And now?'))
    return answered
  }
  openPane(places, general)
  await expect.element(page.getByText('Erased meanwhile?')).toBeVisible()
  await userEvent.click(page.getByRole('button', { name: 'Yes' }).first())
  await expect.element(page.getByText('And now?')).toBeVisible()
  await expect.element(page.getByRole('button', { name: 'chose Yes' })).toBeInTheDocument()
  await expect.element(page.getByText('Erased meanwhile?')).not.toBeInTheDocument()
})

test('what arrives is told, and nothing that is only drawn', async () => {
  const places = fakePlaces()
  places.fill('channel:c1', 60)
  const { show } = openPane(places, general)
  await expect.element(page.getByText('Message 60')).toBeVisible()
  const told = new Set<string>()
  const region = () => document.querySelector('[data-ui-sdk-announcer=""]')
  prepareAnnouncers(document)
  new MutationObserver(() => told.add(region()?.textContent ?? '')).observe(document.body, {
    childList: true,
    subtree: true,
  })
  places.say('channel:c1', 'Hello')
  await expect.poll(() => told).toContain('ana: Hello')
  places.backend.publish('places:c1:asks', 'asked', question)
  await expect.poll(() => told, { timeout: 5000 }).toContain('Someone asks: Go on?')
  expect(told).toEqual(new Set(['', 'ana: Hello', 'Someone asks: Go on?']))
  show({ channel: { _id: 'c2', name: 'other' } })
  expect(page.getByRole('log').element().ariaLive).toBe('off')
})

const offered = async () => {
  await expect.element(page.getByRole('menuitem').first()).toBeVisible()
  return page
    .getByRole('menuitem')
    .elements()
    .map(item => item.textContent)
}

test('in a closed place there is nothing to write or change', async () => {
  const places = fakePlaces()
  places.fill('dm:d1', 1)
  openPane(places, { channel: { _id: 'd1', name: 'Setup' }, dm: true, room: 'dm:d1', closed: 'Closed' })
  await userEvent.click(page.getByText('Message 1'), { button: 'right' })
  expect(await offered()).toEqual(['Forward', 'Copy text', 'Copy link', 'Report'])
  expect(page.getByRole('textbox').elements()).toEqual([])
})

test('whoever is timed out takes back what they said, and says nothing more', async () => {
  const places = fakePlaces()
  places.say('channel:c1', 'Mine', { by: 'me' })
  openPane(places, { ...general, canPin: true, onThread: () => {}, mutedUntil: Date.now() + 600_000 })
  await userEvent.click(page.getByText('Mine'), { button: 'right' })
  expect(await offered()).toEqual(['Forward', 'Copy text', 'Copy link', 'Delete'])
})

test('a message can be reported that is taken away meanwhile', async () => {
  const places = fakePlaces()
  const { id } = places.say('channel:c1', 'Buy now')
  places.backend.answers['moderation.reportMessage'] = () => ({})
  openPane(places, general)
  await userEvent.click(page.getByText('Buy now'), { button: 'right' })
  await userEvent.click(page.getByRole('menuitem', { name: 'Report' }))
  await userEvent.click(page.getByRole('combobox', { name: 'Reason' }))
  await userEvent.click(page.getByRole('option', { name: 'Spam' }))
  places.answers['message.remove']?.({ id })
  await expect.element(page.getByText('Buy now')).not.toBeInTheDocument()
  await userEvent.click(page.getByRole('button', { name: 'Send report' }))
  await expect.poll(() => places.calls('moderation.reportMessage')).toMatchObject([{ snapshot: { text: 'Buy now' } }])
})

test('in a direct chat a bot command makes a bot, and opens the chat with it', async () => {
  const places = fakePlaces()
  places.fill('dm:d1', 1)
  places.backend.answers['bot.create'] = () => sampleBot('bot1')
  places.backend.answers['directChat.open'] = () => sampleChat('d7', ['me', 'bot1'])
  const { router } = openPane(places, { channel: { _id: 'd1', name: 'ana' }, dm: true, room: 'dm:d1' })
  await userEvent.click(page.getByRole('textbox', { name: 'Message @ana' }))
  await userEvent.keyboard('/bot count the boats{Enter}')
  await expect.poll(() => router.state.location.pathname).toBe('/channels/dms/d7')
  expect(places.calls('bot.create')).toMatchObject([{ name: 'Helper', job: 'count the boats' }])
})

test.each([
  ['hi', '@Ada hi'],
  ['/x', '/x'],
  ['hi @Ada', 'hi @Ada'],
])('to a bot for which every message is, %j goes out as %j', (text, sent) => expect(addressed(text, 'Ada')).toBe(sent))
