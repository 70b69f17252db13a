import '#design/sheets.css'
import { afterEach, expect, test } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import type { ProjectInfrastructure } from '#modules/infrastructure/data.ts'
import { RpcError } from '#frontend/live/rpc-error.ts'
import { checkExamples } from '#design/testing/check-examples.tsx'
import { flushDrafts, getRemembered, remember } from '#src/host/remembered.ts'
import { render } from '#src/lib/testing/render.tsx'
import { lateAnswer } from '#src/records/testing/fake-backend.ts'
import { resource, shop } from '../testing/designs.ts'
import * as designerExamples from './designer.examples.tsx'

const { backendWith, Pane, saved } = designerExamples
const KEY = 'infrastructure:v1:u1:p1'

afterEach(() => {
  remember(KEY, '')
  flushDrafts()
})

const box = (name: string) => page.getByRole('button', { name: `Inspect ${name}` })
const button = (name: string) => page.getByRole('button', { name, exact: true })
const draft = () => JSON.parse(getRemembered(KEY) || '{}')

/** Renames the website, which leaves a change to be saved. */
async function rename(to: string) {
  await userEvent.click(box('web'))
  await userEvent.click(button('Edit details'))
  await userEvent.fill(page.getByLabelText('Resource name'), to)
  await userEvent.click(button('Close resource details'))
}

/** The names of boxes and connections say more than what stands on them. */
const OWN_NAMES = ['label-content-name-mismatch']
test('everybody can use it in each of its states', () => checkExamples(designerExamples, OWN_NAMES))

test('what is edited during a save waits for the next one', async () => {
  const backend = backendWith()
  const answer = lateAnswer()
  backend.answers['infrastructure.save'] = answer.answer
  render(<Pane backend={backend} />)
  await rename('Shop')
  await userEvent.click(button('Save design'))
  await expect.element(page.getByText('Saving design…')).toBeVisible()
  ;(box('db').element() as HTMLElement).focus()
  await userEvent.keyboard('{Alt>}{ArrowDown}{/Alt}')
  const sent = { ...shop, nodes: shop.nodes.map(node => (node.id === 'web' ? { ...node, name: 'Shop' } : node)) }
  backend.answers['infrastructure.get'] = () => ({ ...saved, graph: sent, version: 4 })
  answer.resolve({ ...saved, graph: sent, version: 4 })
  await expect.element(button('Save design')).toBeEnabled()
  expect(draft()).toMatchObject({ saved: sent, revision: 4 })
})

test('a newer design is loaded without losing the own one', async () => {
  const backend = backendWith()
  render(<Pane backend={backend} />)
  await rename('Shop')
  backend.put({ version: 5, graph: { nodes: [resource('other', 'kv')], edges: [] } })
  await expect.element(page.getByText(/A newer design was saved\. Your changes are kept\./)).toBeVisible()
  await expect.element(button('Save design')).toBeDisabled()
  await userEvent.click(button('Load latest design'))
  await expect.element(box('other')).toBeVisible()
  await userEvent.click(button('Undo last change'))
  await expect.element(box('Shop')).toBeVisible()
  await expect.element(box('other')).toBeVisible()
  await userEvent.click(button('Undo last change'))
  await expect.element(box('Shop')).not.toBeInTheDocument()
  await expect.element(box('other')).toBeVisible()
})

test('what a newer design has replaced comes back also after others have saved again', async () => {
  const backend = backendWith()
  render(<Pane backend={backend} />)
  await rename('Shop')
  backend.put({ version: 5, graph: shop })
  await userEvent.click(button('Load latest design'))
  backend.put({ version: 6, graph: { ...shop, nodes: [...shop.nodes, resource('other', 'kv')] } })
  await expect.element(box('other')).toBeVisible()
  await userEvent.click(button('Undo last change'))
  await expect.element(box('Shop')).toBeVisible()
  await expect.element(box('other')).toBeVisible()
  await expect.element(button('Save design')).toBeEnabled()
})

test('a field is one step back, however many letters were typed', async () => {
  render(<Pane backend={backendWith()} />)
  await userEvent.click(box('web'))
  await userEvent.click(button('Edit details'))
  await userEvent.type(page.getByLabelText('Resource name'), 'site')
  await userEvent.type(page.getByLabelText('Site title'), 'Map')
  expect(draft().history).toHaveLength(2)
  await userEvent.click(button('Undo last change'))
  await userEvent.click(button('Undo last change'))
  await expect.element(page.getByLabelText('Resource name')).toHaveValue('web')
  await userEvent.click(button('Close resource details'))
})

test('the keys undo only what is seen', async () => {
  const backend = backendWith()
  const view = (hidden: boolean) => (
    <div hidden={hidden}>
      <Pane backend={backend} />
    </div>
  )
  const { rerender } = render(view(false))
  await rename('Shop')
  rerender(view(true))
  await userEvent.keyboard('{Control>}z{/Control}')
  rerender(view(false))
  await expect.element(box('Shop')).toBeVisible()
  await userEvent.keyboard('{Control>}z{/Control}')
  await expect.element(box('web')).toBeVisible()
})

test('a design that began anew is a newer one', async () => {
  const backend = backendWith()
  render(<Pane backend={backend} />)
  await rename('Shop')
  backend.answers['infrastructure.save'] = () => {
    throw new RpcError('CONFLICT', 'The infrastructure record changed. Reload and try again.', 409)
  }
  backend.answers['infrastructure.get'] = () => ({ ...saved, graph: { nodes: [], edges: [] }, version: 0 })
  await userEvent.click(button('Save design'))
  await userEvent.click(button('Load latest design'))
  await expect.element(page.getByText('What are you building?')).toBeVisible()
  expect(draft().revision).toBe(0)
})

test('a design that can’t be read is never saved over', async () => {
  const unreadable = { nodes: [{ ...resource('a', 'kv'), type: 'mainframe' }], edges: [] }
  render(<Pane backend={backendWith({ graph: unreadable })} />)
  await expect.element(page.getByText('Couldn’t load infrastructure')).toBeVisible()
  expect(button('Add').elements()).toEqual([])
})

test('a design that was found can be discarded, and taken again', async () => {
  const scan: ProjectInfrastructure['scan'] = {
    status: 'ready',
    fingerprint: 'map',
    token: 'one',
    startedAt: 1,
    result: {
      status: 'supported',
      graph: shop,
      repository: 'tidepool/map',
      revision: '1',
      checkedAt: 1,
      summary: '',
      warnings: [],
    },
  }
  render(<Pane backend={backendWith({ graph: { nodes: [], edges: [] }, version: 0, scan })} />)
  await expect.element(box('api')).toBeVisible()
  await userEvent.click(button('Infrastructure options'))
  await userEvent.click(page.getByRole('menuitem', { name: 'Discard changes' }))
  await userEvent.click(button('Discard changes'))
  await expect.element(page.getByText('What are you building?')).toBeVisible()
  await userEvent.click(button('Review updates'))
  await expect.element(box('api')).toBeVisible()
})

test('a missing name is told, and mended where it is missing', async () => {
  render(<Pane backend={backendWith()} />)
  await rename(' ')
  const designer = page.getByRole('region', { name: 'Infrastructure workspace' })
  await expect.element(designer.getByText('Website needs a resource name.')).toBeVisible()
  await expect.element(button('Save design')).toBeDisabled()
  await userEvent.click(button('Fix'))
  await expect.element(page.getByRole('complementary', { name: 'Website details' })).toBeVisible()
  await userEvent.click(button('Edit details'))
  await expect
    .element(page.getByLabelText('Resource name'))
    .toHaveAccessibleDescription('Website needs a resource name.')
})

test('whoever uses the keys keeps their place', async () => {
  render(<Pane backend={backendWith()} />)
  const focusOn = (target: ReturnType<typeof box>) => (target.element() as HTMLElement).focus()
  await expect.element(box('api')).toBeVisible()
  focusOn(box('api'))
  await userEvent.keyboard('{Alt>}{ArrowDown}{/Alt}{Enter}')
  await expect.element(button('Close resource details')).toBeVisible()
  focusOn(button('Close resource details'))
  await userEvent.keyboard('{Enter}')
  await expect.element(box('api')).toHaveFocus()

  focusOn(button('Connection from web to api'))
  await userEvent.keyboard('{Enter}')
  await expect.element(button('Close connection details')).toBeVisible()
  focusOn(button('Close connection details'))
  await userEvent.keyboard('{Enter}')
  await expect.element(button('Connection from web to api')).toHaveFocus()

  focusOn(button('Save design'))
  await userEvent.keyboard('{Enter}')
  await expect.element(page.getByText('Design saved')).toBeVisible()
  await expect.element(page.getByRole('region', { name: 'Infrastructure workspace' })).toHaveFocus()
})

test('a template and a resource come from the catalog', async () => {
  const backend = backendWith({ graph: { nodes: [], edges: [] } })
  render(<Pane backend={backend} />)
  await userEvent.click(button('Browse templates'))
  await userEvent.fill(page.getByLabelText('Search templates'), 'shared settings')
  await expect.element(page.getByText('1 template', { exact: true })).toBeVisible()
  await userEvent.click(button('Add template'))
  await expect.element(box('Settings API')).toBeVisible()
  await userEvent.click(button('Add'))
  await userEvent.click(button('Queue'))
  await userEvent.click(button('Add resource'))
  await expect.element(page.getByRole('complementary', { name: 'Queue details' })).toBeVisible()
  await userEvent.click(button('Save design'))
  await expect.element(page.getByText('Design saved')).toBeVisible()
  expect(draft()).toMatchObject({ revision: 4, history: [] })
})
