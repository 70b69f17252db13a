import { expect, test, vi } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { checkExamples } from '#design/testing/check-examples.tsx'
import { createAgent } from '#src/agent/tools/create-agent.ts'
import { render } from '#src/lib/testing/render.tsx'
import { BINDING, catalogOf, liveCommands } from '../testing/live-commands.ts'
import { classifyCommandError } from './classify-command-error.ts'
import * as panelExamples from './resource-commands-panel.examples.tsx'
import { ResourceCommandsPanel } from './resource-commands-panel.tsx'

const button = (name: string) => page.getByRole('button', { name, exact: true })
const box = (name: string) => page.getByRole('textbox', { name, exact: true })
const text = (words: string) => page.getByText(words, { exact: false })

function open() {
  const live = liveCommands()
  const gateway = { ...live, run: vi.fn(live.run), list: vi.fn(live.list) }
  render(<ResourceCommandsPanel nodeId="db" name="Sightings" gateway={gateway} onClose={() => {}} />)
  return gateway
}

async function choose(name: string) {
  await userEvent.click(page.getByRole('combobox', { name: 'Resource command' }))
  await userEvent.click(page.getByRole('option', { name }))
}

test('everybody can use it in each of its states', () => checkExamples(panelExamples))

test('runs a read at once, with what was included', async () => {
  const { run } = open()
  await userEvent.click(page.getByRole('checkbox', { name: 'Include Most names' }))
  await userEvent.click(button('Run read'))
  await expect.element(page.getByRole('region', { name: 'Resource command result' })).toHaveTextContent('heron.jpg')
  const command = { id: 'namespaces.keys.list', version: expect.any(String) }
  expect(run).toHaveBeenCalledExactlyOnceWith('db', command, { limit: 100 }, false, false, BINDING, undefined)
})

test('sends a change as it was reviewed, and only after that', async () => {
  const { run } = open()
  await choose('Add a hook · Change')
  await userEvent.click(button('Review change'))
  await expect.element(text('Complete the inputs using their types')).toBeVisible()

  await userEvent.fill(box('Address'), 'https://birds.example/hook')
  await userEvent.fill(page.getByLabelText('Secret', { exact: true }), 'swordfish')
  await userEvent.click(page.getByRole('combobox', { name: 'Events' }))
  await userEvent.click(page.getByRole('option', { name: 'all' }))
  await userEvent.click(button('Review change'))
  const review = page.getByRole('region', { name: 'Review resource change' })
  await expect.element(review).toHaveTextContent('Review Add a hook for Sightings')
  expect(document.body.textContent).not.toContain('swordfish')

  await userEvent.click(button('Keep editing'))
  await expect.element(box('Address')).toHaveValue('https://birds.example/hook')
  await userEvent.click(button('Review change'))
  expect(run).not.toHaveBeenCalled()
  await userEvent.click(button('Confirm resource change'))
  await expect.element(text('Command result')).toBeVisible()
  const input = { address: 'https://birds.example/hook', events: 'all', hookSecret: 'swordfish' }
  expect(run).toHaveBeenCalledExactlyOnceWith('db', expect.anything(), input, false, true, BINDING, 'once')
})

test('what may be a change is reviewed where that can be prepared', async () => {
  const { run } = open()
  await choose('Measure · Review required')
  await userEvent.click(button('Review change'))
  await expect.element(button('Confirm resource change')).toBeVisible()
  expect(run).not.toHaveBeenCalled()
})

test('an agent reads no secret, and confirms nothing without a person', async () => {
  const { run } = open()
  await choose('Add a hook · Change')
  await userEvent.fill(page.getByLabelText('Secret', { exact: true }), 'swordfish')
  const agent = createAgent()
  expect(JSON.stringify(agent.snapshot())).not.toContain('swordfish')
  await choose('Measure · Review required')
  const press = (ref: string) => agent.act({ steps: [{ ref, action: 'press' }] })
  await press('Review change')
  await expect.element(button('Confirm resource change')).toBeVisible()
  expect(await press('Confirm resource change')).toMatchObject({ ok: false })
  expect(run).not.toHaveBeenCalled()
})

test('tells a failure in its own words, to agents too', async () => {
  vi.spyOn(window, 'reportError').mockImplementation(() => {})
  const { run } = open()
  run.mockRejectedValue(new Error('key=abc'))
  await expect.element(button('Run read')).toBeVisible()
  const answer = await createAgent().act({ steps: [{ ref: 'Run read', action: 'press' }] })
  expect(JSON.stringify(answer)).toContain('The command could not complete.')
  await expect.element(page.getByRole('alert')).toHaveTextContent('The command could not complete.')
  expect(JSON.stringify(answer) + document.body.textContent).not.toContain('key=abc')
})

test('goes back and forth, and tries again what came last', async () => {
  const { list } = open()
  await userEvent.click(button('Next commands'))
  await expect.element(button('Previous commands')).toBeVisible()
  list.mockResolvedValueOnce(catalogOf([], { nodeId: 'other' }))
  await userEvent.fill(box('Find resource commands'), 'hook')
  await userEvent.keyboard('{Enter}')
  await expect.element(text('Commands could not be loaded.')).toBeVisible()
  await userEvent.click(button('Retry commands'))
  await expect.element(button('Previous commands')).toBeVisible()
  await userEvent.click(button('Previous commands'))
  await expect.element(button('Next commands')).toBeVisible()
  expect(list.mock.calls.map(([, search, offset]) => [search, offset]).slice(-4)).toEqual([
    ['', 5],
    ['hook', 0],
    ['', 5],
    ['', 0],
  ])
})

test('offers no form for what is blocked or unclear', async () => {
  open()
  await choose('Remove everything · Blocked')
  await expect.element(text('Removing everything isn’t offered here.')).toBeVisible()
  await expect.element(button('Review change')).not.toBeInTheDocument()
  await choose('Unclear · Review required')
  await expect.element(text('This schema has an ambiguous input type.')).toBeVisible()
})

test.each([
  ['FORBIDDEN', 'Sign in to this infrastructure connection first.', 'sign-in'],
  ['INVALID', 'This infrastructure connection needs a new sign-in. Connect again.', 'sign-in'],
  ['FORBIDDEN', 'key=abc', 'permission'],
  ['NOT_MEMBER', '', 'permission'],
  ['INVALID', 'key=abc', 'other'],
])('the refusal %s "%s" is told as %s, never in its own words', (code, message, kind) => {
  const failure = classifyCommandError(Object.assign(new Error(message), { code }), 'run')
  expect(failure).toMatchObject({ kind, message: expect.not.stringContaining('key=') })
})
