import '#design/sheets.css'
import { RouterContextProvider } from '@tanstack/react-router'
import { useState } from 'react'
import { afterAll, afterEach, beforeAll, expect, test, vi } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { RpcError } from '#frontend/live/rpc-error.ts'
import { sampleChannel, sampleProject, sampleThread } from '#modules/testing/sample-rows.ts'
import { createAgent } from '#src/agent/tools/create-agent.ts'
import { renderWith } from '#src/backend/modules/testing/render-with.tsx'
import { getDraft, setDraft } from '#src/host/drafts/drafts.ts'
import { initialPanes, WorkspacePanesContext } from '#src/navigation/workspace-panes.ts'
import { routerAt } from '#src/navigation/testing/router-at.ts'
import { fakeBackend, lateAnswer } from '#src/records/testing/fake-backend.ts'
import { backendWith } from '../documents/documents.examples.tsx'
import { ProjectWorkspace } from './project-workspace.tsx'

beforeAll(() => page.viewport(1200, 700))
afterAll(() => page.viewport(414, 896))
afterEach(() => vi.unstubAllGlobals())

const refuse = (code: string, status: number) => () => {
  throw new RpcError(code, 'No', status)
}

function Panes({ children }: { readonly children: React.ReactNode }) {
  const [projectPanelOpen, setProjectPanelOpen] = useState(initialPanes.projectPanelOpen)
  const [projectFocused, setProjectFocused] = useState(false)
  return (
    <WorkspacePanesContext value={{ projectPanelOpen, setProjectPanelOpen, projectFocused, setProjectFocused }}>
      {children}
    </WorkspacePanesContext>
  )
}

function open(search: string, answers: Parameters<typeof fakeBackend>[0] = {}) {
  const passOn = window.fetch.bind(window)
  // Nothing happens in the sessions.
  vi.stubGlobal('fetch', (url: string, request?: RequestInit) =>
    /\/session\//.test(url) ? new Promise(() => {}) : passOn(url, request),
  )
  const empty = () => []
  const backend = fakeBackend({
    'project.get': () => sampleProject('p1'),
    'channel.get': () => sampleChannel('p1'),
    'bot.listInPlace': () => ({ items: [] }),
    'trigger.listForPlace': empty,
    'trigger.listFirings': empty,
    'thread.list': () => [sampleThread('t1', { title: 'Sort it' }), sampleThread('t2', { title: 'Name it' })],
    'thread.view': ({ id }) => ({ thread: sampleThread(String(id)), can: [] }),
    'pullRequest.listForPlace': empty,
    'output.list': empty,
    'card.list': empty,
    'file.list': empty,
    'ask.listForPlace': empty,
    'backgroundMessage.listForPlace': empty,
    'binding.list': empty,
    'binding.resolve': () => null,
    'environment.list': empty,
    'mirror.get': () => null,
    'environment.listMachineUses': empty,
    'model.list': empty,
    'model.forPlace': () => ({ rows: [] }),
    ...answers,
  })
  const router = routerAt(`/channels/s1/p1${search}`)
  renderWith(
    backend,
    <RouterContextProvider router={router}>
      <Panes>
        <div style={{ display: 'flex', height: 600 }}>
          <ProjectWorkspace groupId="p1" serverId="s1" viewerId="me" name="Lantern" />
        </div>
      </Panes>
    </RouterContextProvider>,
    'me',
  )
  return { backend, router, address: () => router.state.location.href }
}

const thread = (title: string) => page.getByRole('button', { name: `Open thread ${title}` })
const tab = (name: string) => page.getByRole('tab', { name })

test.each([
  ['a thread', {}],
  ['a side question', { cameFrom: { threadId: 't1', kind: 'side' } }],
] as const)('a link to %s opens it once the threads are there, and can be followed again', async (_, own) => {
  const threads = lateAnswer()
  const { address } = open('?thread=t2', { 'thread.list': threads.answer })
  await expect.element(page.getByRole('region', { name: 'Project work' })).toBeVisible()
  threads.resolve([sampleThread('t2', { title: 'Name it', ...own })])
  await expect.element(page.getByRole('heading', { name: 'Name it' })).toBeVisible()
  await expect.poll(address).toBe('/channels/s1/p1')
})

test('a view that an address names shows for now; one that is added stays', async () => {
  const { address } = open('?tab=scheduled&message=m1')
  await expect.element(tab('Scheduled tasks')).toHaveAttribute('aria-selected', 'true')
  await expect.poll(address).toBe('/channels/s1/p1?tab=scheduled') // the link can be followed again
  await userEvent.click(tab('Threads'))
  await expect.poll(address).toBe('/channels/s1/p1')
  await userEvent.click(page.getByRole('button', { name: 'Add a view' }))
  await userEvent.click(page.getByRole('menuitem', { name: 'Library' }))
  await expect.poll(address).toBe('/channels/s1/p1?tab=outputs')
})

test('an agent that looks into the views leaves the person where they were', async () => {
  const { router, address } = open('?tab=tickets&card=c1')
  await expect.element(tab('Board')).toHaveAttribute('aria-selected', 'true')
  const seen = vi.fn()
  router.subscribe('onBeforeNavigate', seen)
  await createAgent().query({ closed: true })
  await expect.element(tab('Board')).toHaveAttribute('aria-selected', 'true')
  expect(seen).not.toHaveBeenCalled()
  expect(address()).toBe('/channels/s1/p1?tab=tickets&card=c1')
})

test('what the person has open stays open while an agent looks into other views', async () => {
  open('?tab=outputs', backendWith('<h1>High</h1>').answers)
  const row = page.getByRole('button', { name: 'Tides Page' })
  await userEvent.click(row)
  const back = page.getByRole('button', { name: 'Back to library' })
  await expect.element(back).toBeVisible()
  await createAgent().query({ closed: true })
  await expect.element(back).toBeVisible()
  await userEvent.click(tab('Threads'))
  await userEvent.click(tab('Library'))
  await expect.element(row).toBeVisible()
})

test('the focus and what is typed at once go into a thread that opens, and the focus back to its row', async () => {
  open('', { 'thread.view': ({ id }) => ({ thread: sampleThread(String(id)), can: ['rename'] }) })
  await userEvent.click(thread('Sort it'))
  await userEvent.keyboard('Hi')
  const field = page.getByRole('textbox', { name: 'Message this thread' })
  await expect.element(field).toHaveFocus()
  await expect.element(field).toHaveValue('Hi')
  setDraft('t1', '')
  await userEvent.click(page.getByRole('button', { name: 'Back to threads' }))
  await expect.element(thread('Sort it')).toHaveFocus()
})

test('what can’t be read is said once, with one way to try again', async () => {
  const refused = refuse('BAD_REQUEST', 400) // other failures would be repeated without a press
  const { backend } = open('', { 'thread.list': refused, 'trigger.listFirings': refused })
  await expect.element(page.getByText("Couldn't load the threads and what's waiting on you")).toBeVisible()
  const alerts = page.getByRole('alert').elements()
  expect(alerts.filter(({ textContent }) => textContent)).toHaveLength(0) // the page's own announcer is one, and silent
  backend.answers['thread.list'] = () => [sampleThread('t1', { title: 'Sort it' })]
  backend.answers['trigger.listFirings'] = () => []
  await userEvent.click(page.getByRole('button', { name: 'Try again' }))
  await expect.element(thread('Sort it')).toBeVisible()
})

test('a project that is gone says so', async () => {
  open('', { 'project.get': refuse('NOT_FOUND', 404) })
  await expect.element(page.getByText('Project unavailable')).toBeVisible()
})

test('a thread at work is stopped before it is deleted, and its draft goes with it', async () => {
  setDraft('t1', 'Mine')
  const { backend } = open('', {
    'thread.stop': refuse('MOVE_NOT_ALLOWED', 409),
    'thread.remove': () => ({ removed: 1 }),
  })
  const remove = async () => {
    await userEvent.click(page.getByRole('button', { name: 'More for Sort it' }))
    await userEvent.click(page.getByRole('menuitem', { name: 'Delete' }))
    await userEvent.click(page.getByRole('button', { name: 'Delete thread' }))
  }
  await remove()
  await expect.poll(() => backend.called()).toContain('thread.stop')
  expect(getDraft('t1')).toBe('Mine')
  backend.answers['thread.stop'] = ({ id }) => sampleThread(String(id), { title: 'Sort it', state: 'stopped' })
  await remove()
  await expect
    .poll(() => backend.called().filter(name => /thread\.(stop|remove)/.test(name)))
    .toEqual(['thread.stop', 'thread.stop', 'thread.remove'])
  expect(getDraft('t1')).toBe('')
})
