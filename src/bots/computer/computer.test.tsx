import '#design/sheets.css'
import { expect, test } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { RpcError } from '#frontend/live/rpc-error.ts'
import type { File } from '#modules/file/data.ts'
import { sampleBot } from '#modules/testing/sample-rows.ts'
import { renderWith } from '#src/backend/modules/testing/render-with.tsx'
import { fakeBackend } from '#src/records/testing/fake-backend.ts'
import { BotComputerSheet } from './bot-computer-sheet.tsx'
import { highlightLimit } from './use-computer-files.ts'

type Read = { readonly id: string; readonly offset?: number }

const file = (id: string, name: string): File => ({
  id,
  name,
  placeId: 'channel:c1',
  contentType: 'text/plain',
  size: 1536,
  state: 'ready',
  createdBy: 'b1',
  createdAt: '2026-01-01T00:00:00.000Z',
})
const slice = (text: string, own = {}) => ({
  id: 'f',
  name: 'f',
  contentType: 'text/plain',
  text,
  offset: 0,
  totalLength: 9,
  ...own,
})

async function open(read: (input: Read) => unknown) {
  const backend = fakeBackend({
    'bot.get': () => sampleBot('b1', { name: 'Quip', placeId: 'channel:c1' }),
    'file.list': () => [file('a', 'notes/a.md'), file('b', 'b')],
    'file.read': input => read(input as Read),
  })
  renderWith(backend, <BotComputerSheet id="b1" userId="me" onClose={() => {}} />, 'me')
  await expect.element(page.getByText('Nothing run yet')).toBeVisible()
  await userEvent.click(page.getByRole('tab', { name: 'Files' }))
  return backend
}
const field = page.getByLabelText('Open by path')
const fileButton = (name: string) => page.getByRole('button', { name, exact: true })
const openPath = async (path: string) => {
  await userEvent.fill(field, path)
  await userEvent.keyboard('{Enter}')
}

test('files that are asked for before the bot is known are listed once it is', async () => {
  const known = Promise.withResolvers<unknown>()
  const backend = fakeBackend({ 'bot.get': () => known.promise, 'file.list': () => [file('a', 'a.md')] })
  renderWith(backend, <BotComputerSheet id="b1" userId="me" onClose={() => {}} />, 'me')
  await userEvent.click(page.getByRole('tab', { name: 'Files' }))
  known.resolve(sampleBot('b1'))
  await expect.element(fileButton('a.md')).toBeVisible()
})

test('a path outside of the workspace is refused before anybody is asked', async () => {
  const backend = await open(() => slice('Secret'))
  await openPath('/workspace/../etc')
  await expect.element(page.getByText('Enter a file path under /workspace.')).toBeVisible()
  await openPath('/etc/passwd')
  expect(backend.called()).not.toContain('file.read')
  await openPath('/workspace/gone')
  await expect.element(page.getByText("That file isn't available.")).toBeVisible()
})

test('of two files opened in a row the second is shown, and opening one again reads it again', async () => {
  const late = Promise.withResolvers<unknown>()
  const texts = ['First text', 'Second text']
  await open(({ id }) => (id === 'a' ? late.promise : slice(texts.shift() ?? '')))
  await userEvent.click(fileButton('notes/a.md'))
  await userEvent.click(fileButton('b'))
  await expect.element(page.getByText('First text')).toBeVisible()
  late.resolve(slice('Late'))
  await userEvent.click(fileButton('b'))
  await expect.element(page.getByText('Second text')).toBeVisible()
  expect(page.getByText('Late').query()).toBe(null)
})

test.each([
  ['HTTP 502', "Couldn't read it."],
  ['', 'Not a text file'],
])('a file that is refused with “%s” says “%s”', async (message, said) => {
  await open(() => {
    throw new RpcError('INTERNAL', message, 502)
  })
  await userEvent.click(fileButton('b'))
  await expect.element(page.getByText(said)).toBeVisible()
})

test('reads a long file on until it is cut, and says so', async () => {
  const half = 'x'.repeat(highlightLimit / 2)
  const backend = await open(({ offset = 0 }) => slice(half, { next: offset + half.length }))
  await userEvent.click(fileButton('b'))
  await expect.element(page.getByText('Only the beginning is shown.')).toBeVisible()
  expect(backend.called().filter(name => name === 'file.read')).toHaveLength(2)
})
