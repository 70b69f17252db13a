import { beforeAll, expect, test } from 'vitest'
import type { ActInput } from '#src/agent/act/act-input.ts'
import type { ActResult } from '#src/agent/act/run-act.ts'
import type { AgentRecord } from '#src/agent/components/component-record.ts'
import { buildApplication } from '../tools/build-application.ts'
import { launchApp, type RunningApp } from '../tools/launch-app.ts'
import { asSamplePerson, startSampleBackend } from '../tools/sample-backend.ts'

type Tool = { readonly name: string; readonly execute: (input: unknown) => Promise<unknown> }
type Page = { agentTools?: Map<string, Tool> }

// An agent that has never seen the application, and Mara, whose account it works in. She has signed in herself: agents
// neither read nor fill that form.
let app: RunningApp

beforeAll(async () => {
  const [backend] = await Promise.all([startSampleBackend(), buildApplication()])
  app = await launchApp({ env: await asSamplePerson('mara', backend) })
  await app.page.addInitScript(() => {
    const tools = new Map<string, Tool>()
    Object.assign(globalThis, { agentTools: tools })
    const modelContext = { registerTool: (tool: Tool) => void tools.set(tool.name, tool) }
    Object.defineProperty(document, 'modelContext', { value: modelContext })
  })
  await app.page.reload()
  await app.page.waitForFunction(() => (globalThis as Page).agentTools?.size === 3)
  return () => app.stop()
})

const callTool = (name: string, input: unknown = {}) =>
  app.page.evaluate(([tool, given]) => (globalThis as Page).agentTools?.get(tool)?.execute(given), [name, input] as [
    string,
    unknown,
  ])
const act = (...steps: ActInput['steps']) => callTool('act', { steps }) as Promise<ActResult>
const query = (input: object) => callTool('query', input) as Promise<readonly AgentRecord[]>
const agree = () => app.page.getByRole('button', { name: 'Go ahead' }).click()

test('an agent finds a channel, writes and reacts there, each with the person’s consent', async () => {
  const [lost, snapshot] = [await act({ ref: 'drawings', action: 'press' }), await callTool('snapshot')]
  expect(lost.error?.message).toMatch(/^No component "drawings" on the page\. Its labels: .*design/)
  expect(snapshot).toContainEqual(expect.objectContaining({ component: 'button', label: 'design' }))

  const writing = act(
    { ref: 'design', action: 'press' },
    { ref: 'Message #design', action: 'setValue', args: ['Tea at four'] },
    { ref: 'Send', action: 'press' },
  )
  await app.page.getByText('Sends this message as you', { exact: true }).waitFor()
  expect(await app.page.getByRole('article').filter({ hasText: 'Tea at four' }).count()).toBe(0)
  await agree()
  expect(await writing).toMatchObject({ ok: true })
  const message = app.page.getByRole('article').filter({ hasText: 'Tea at four' })
  await message.waitFor()

  // A message's own actions come a moment after it; until then the last ones are those of Priya's.
  const newest = async () => (await query({ kind: 'message-quick-reactions' })).at(-1)
  await expect.poll(async () => (await newest())?.label).toContain('Mara')
  const reacting = act({ ref: (await newest())?.ref ?? '', action: 'react', args: ['🍵'] })
  await agree()
  expect(await reacting).toMatchObject({ ok: true })
  await message.getByRole('button', { name: /^🍵 1/ }).waitFor()
})

test('it changes what is saved, here and in the settings, and takes that back', async () => {
  const rename = (name: string) => act({ ref: 'Channel name', action: 'setValue', args: [name] })
  expect(await rename('sketches')).toMatchObject({ ok: true })
  await expect.poll(() => app.page.title()).toBe('#sketches · Tidepool — harborloom')
  expect(await rename('design')).toMatchObject({ ok: true })
  await expect.poll(() => app.page.title()).toBe('#design · Tidepool — harborloom')

  expect(await act({ ref: 'Settings', action: 'press' })).toMatchObject({ ok: true })
  const tell = (status: string) => act({ ref: 'Custom status', action: 'setValue', args: [status] })
  const shown = app.page.getByText('Down at the harbour')
  await expect.poll(() => tell('Down at the harbour')).toMatchObject({ ok: true })
  await shown.first().waitFor()
  expect(await tell('')).toMatchObject({ ok: true })
  await expect.poll(() => shown.count()).toBe(0)
  expect(await act({ ref: 'Settings', action: 'close' })).toMatchObject({ ok: true })
})

test('it has a thread made in a project, reads what came of it, and merges that with the person’s consent', async () => {
  const asking = act(
    { ref: 'Offline release', action: 'press' },
    { ref: 'Message this project', action: 'setValue', args: ['Make the map dark'] },
    { ref: 'Send', action: 'press' },
  )
  await agree()
  expect(await asking).toMatchObject({ ok: true })

  const found = async (text: string) => (await query({ text }))[0]
  await expect.poll(async () => (await found('A page'))?.text).toEqual(['How much should I write about it?'])
  const answering = act({ ref: (await found('A page'))?.ref ?? '', action: 'press' })
  await agree()
  expect(await answering).toMatchObject({ ok: true })

  expect(await act({ ref: 'Open thread Make the map dark', action: 'press' })).toMatchObject({ ok: true })
  await expect.poll(async () => JSON.stringify(await query({ kind: 'menu' }))).toContain('Have a look')
  await expect.poll(() => found('Merge')).toBeDefined()
  const merging = act({ ref: 'Merge', action: 'press' })
  await app.page.getByText('Merges #47', { exact: true }).waitFor()
  await agree()
  expect(await merging).toMatchObject({ ok: true })
  await app.page.getByText('#47 Merged').first().waitFor()
})
