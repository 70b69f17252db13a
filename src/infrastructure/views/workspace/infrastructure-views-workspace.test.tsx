import { expect, test, vi } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { RpcError } from '#frontend/live/rpc-error.ts'
import { checkExamples } from '#design/testing/check-examples.tsx'
import { defaultToaster } from '#kit/overlays/toast/toaster.ts'
import { createAgent } from '#src/agent/tools/create-agent.ts'
import { isLost } from '#src/host/drafts/lost-drafts.ts'
import { dropText, findTexts } from '#src/host/drafts/text-records.ts'
import { render } from '#src/lib/testing/render.tsx'
import type { ViewDefinition } from '../format/view-definition.ts'
import type { ViewsRecord } from '../format/views-record.ts'
import { liveGateway, mapView, sightingsReading, sightingsView } from '../testing/live-views.ts'
import * as workspaceExamples from './infrastructure-views-workspace.examples.tsx'

const { ExampleWorkspace } = workspaceExamples
const button = (name: string) => page.getByRole('button', { name, exact: true })
const cell = (name: string) => page.getByRole('cell', { name })

test('everybody can use it in each of its states', () => {
  // The canvas names its boxes after what a press does.
  const { 'a view with a graph': _, ...examples } = workspaceExamples.examples
  return checkExamples({ examples })
})

test('searches what a view shows, and sends a change only after its review', async () => {
  await page.viewport(1280, 800)
  const onAction = vi.fn(liveGateway().onAction)
  render(<ExampleWorkspace start="sightings" gateway={liveGateway(undefined, { onAction })} />)
  await expect.element(cell('Grey heron')).toBeVisible()
  await userEvent.fill(page.getByRole('textbox', { name: 'Words' }), 'owl')
  await userEvent.click(button('Search'))
  await expect.element(cell('Grey heron')).not.toBeInTheDocument()
  expect(onAction).toHaveBeenLastCalledWith('sightings', 'find', 4, { words: 'owl' }, false, false)

  await userEvent.click(button('Archive'))
  const review = page.getByRole('alertdialog', { name: 'Archive sightings' })
  await expect.element(review).toHaveTextContent('Wordsowl')
  expect(onAction).toHaveBeenCalledTimes(1)
  onAction.mockResolvedValueOnce({ ...sightingsReading(), data: { kind: 'conflict' } })
  await userEvent.click(button('Confirm change'))
  await expect.element(page.getByRole('alert')).toHaveTextContent('The resource changed after it was loaded.')
  expect(onAction).toHaveBeenLastCalledWith('sightings', 'archive', 4, { words: 'owl' }, false, true, 'one', 'once')
})

test('says why a control did nothing while no resource can be reached', async () => {
  const unreachable = liveGateway(undefined, {
    onRead: () => Promise.reject(new Error('Not yet.')),
    onCatalog: async () => ({ revision: 4, nodes: [] }),
  })
  render(<ExampleWorkspace start="sightings" gateway={unreachable} />)
  await expect.element(page.getByText('Not yet.')).toBeVisible()
  await userEvent.click(button('Archive'))
  await expect.element(page.getByText('This operation is no longer available.')).toBeVisible()
})

test('keeps a view with a graph as it was while something else is open', async () => {
  await page.viewport(1280, 800)
  render(<ExampleWorkspace start="map" />)
  await userEvent.fill(page.getByRole('textbox', { name: 'Filter Resources' }), 'db')
  await expect.element(page.getByText('1 of 3 resources', { exact: false })).toBeVisible()
  await userEvent.click(button('Graph'))
  await expect.element(page.getByText('The graph')).toBeVisible()
  await expect.element(page.getByRole('textbox', { name: 'Filter Resources' })).not.toBeInTheDocument()
  await userEvent.click(button('Where data flow'))
  await expect.element(page.getByRole('textbox', { name: 'Filter Resources' })).toHaveValue('db')
})

test('previews an edited source, saves it and deletes it', async () => {
  await page.viewport(1280, 800)
  const gateway = liveGateway()
  const onSave = vi.fn(gateway.onSave)
  render(<ExampleWorkspace start="sightings" gateway={{ ...gateway, onSave }} />)
  await userEvent.click(button('Source'))
  const source = page.getByRole('textbox', { name: 'Dashboard JSON' })
  await userEvent.fill(source, '{')
  await userEvent.click(button('Preview changes'))
  await expect.element(page.getByText('Invalid JSON. Check commas, quotes and brackets.')).toBeVisible()
  await userEvent.fill(source, JSON.stringify({ ...sightingsView, title: 'Owls' }))
  await userEvent.click(button('Preview changes'))
  await expect.element(page.getByText('Save this view to load its readings.')).toBeVisible()
  await userEvent.click(button('Save view'))
  await expect.element(cell('Grey heron')).toBeVisible()
  expect(onSave).toHaveBeenCalledWith(expect.objectContaining({ title: 'Owls' }), 4, false)

  await userEvent.click(button('Delete view'))
  await userEvent.click(button('Delete saved view'))
  await expect.element(page.getByText('The graph')).toBeVisible()
  await expect.element(button('Owls')).not.toBeInTheDocument()
})

test('the source of another view is saved where it was pasted', async () => {
  await page.viewport(1280, 800)
  const gateway = liveGateway()
  const onSave = vi.fn(gateway.onSave)
  render(<ExampleWorkspace start="sightings" gateway={{ ...gateway, onSave }} />)
  await userEvent.click(button('Source'))
  await userEvent.fill(page.getByRole('textbox', { name: 'Dashboard JSON' }), JSON.stringify(mapView))
  await userEvent.click(button('Preview changes'))
  await userEvent.click(button('Save view'))
  const { id } = sightingsView
  await vi.waitFor(() => expect(onSave).toHaveBeenCalledWith({ ...mapView, id }, 4, false))
})

test('whoever goes on to another view while one is deleted stays there, and hears that it failed', async () => {
  await page.viewport(1280, 800)
  const answers = [0, 1].map(() => Promise.withResolvers<ViewsRecord>())
  const onDelete = vi.fn(() => answers[onDelete.mock.calls.length - 1]?.promise ?? Promise.reject(new Error('No more')))
  render(<ExampleWorkspace start="sightings" gateway={liveGateway(undefined, { onDelete })} />)
  const deleteAndLeave = async () => {
    await userEvent.click(button('Delete view'))
    await userEvent.click(button('Delete saved view'))
    await userEvent.click(button('Close'))
    await userEvent.click(button('Where data flow'))
  }
  await deleteAndLeave()
  answers[0]?.reject(new Error('Not now.'))
  await expect.poll(() => defaultToaster.toasts().map(({ title }) => title)).toContain('Not now.')
  await userEvent.click(button(sightingsView.title))
  await deleteAndLeave()
  answers[1]?.resolve({ revision: 5, views: [mapView] })
  await expect.element(button(sightingsView.title)).not.toBeInTheDocument()
  await expect.element(page.getByRole('textbox', { name: 'Filter Resources' })).toBeVisible()
})

const conflict = new RpcError('CONFLICT', 'The infrastructure record changed. Reload and try again.', 409)

test.each([
  { others: 'another view', views: [sightingsView], sent: [4, 5] },
  { others: 'the same view', views: [sightingsView, { ...mapView, title: 'Theirs' }], sent: [4] },
])('when others have changed $others since the preview, it is saved over $sent', async ({ views, sent }) => {
  await page.viewport(1280, 800)
  const onSave = vi.fn(liveGateway().onSave).mockRejectedValueOnce(conflict)
  const after = (value: ViewsRecord) => <ExampleWorkspace start={mapView.id} gateway={liveGateway(value, { onSave })} />
  const { rerender } = render(after({ revision: 4, views: [sightingsView, mapView] }))
  await userEvent.click(button('Source'))
  const source = page.getByRole('textbox', { name: 'Dashboard JSON' })
  await userEvent.fill(source, JSON.stringify({ ...mapView, id: sent.length > 1 ? 'new' : mapView.id, title: 'Mine' }))
  await userEvent.click(button('Preview changes'))
  rerender(after({ revision: 5, views }))
  await userEvent.click(button('Save view'))
  await expect.poll(() => onSave.mock.calls.map(([, revision]) => revision)).toEqual(sent)
  const isTold = page.getByText('The saved views changed. Save again to put yours in, also over a newer version.')
  await expect.poll(() => isTold.elements().length).toBe(sent.length > 1 ? 0 : 1)
})

test('what was edited over older views is refused once, and then saved', async () => {
  await page.viewport(1280, 800)
  const onSave = vi.fn(liveGateway().onSave).mockRejectedValueOnce(conflict)
  const after = (revision: number) => {
    const gateway = liveGateway({ revision, views: [sightingsView, mapView] }, { onSave })
    // Nothing reads the view's resource, and it's there all the same.
    return <ExampleWorkspace start="sightings" gateway={gateway} dataView={{ choices: [], onOpen: vi.fn() }} />
  }
  const { rerender } = render(after(4))
  await userEvent.click(button('Source'))
  await userEvent.fill(
    page.getByRole('textbox', { name: 'Dashboard JSON' }),
    JSON.stringify({ ...sightingsView, title: 'Owls' }),
  )
  expect(page.getByText(/The saved views changed/).elements()).toEqual([])
  rerender(after(5))
  await expect.element(page.getByText(/The saved views changed/)).toBeVisible()
  await userEvent.click(button('Preview changes'))
  await userEvent.click(button('Save view'))
  await expect.element(page.getByText(/Save again to put yours in/)).toBeVisible()
  await userEvent.click(button('Save view'))
  const owls = expect.objectContaining({ title: 'Owls' })
  expect(onSave.mock.calls).toEqual([4, 5].map(revision => [owls, revision, false]))
})

test('an edited source that is left for a while doesn’t take back what a colleague saved meanwhile', async () => {
  await page.viewport(1280, 800)
  const onSave = vi.fn(liveGateway().onSave)
  const after = (revision: number, title: string) => (
    <ExampleWorkspace
      start="sightings"
      gateway={liveGateway({ revision, views: [{ ...sightingsView, title }, mapView] }, { onSave })}
    />
  )
  const { rerender } = render(after(4, 'Sightings'))
  await userEvent.click(button('Source'))
  const source = page.getByRole('textbox', { name: 'Dashboard JSON' })
  await userEvent.fill(source, JSON.stringify({ ...sightingsView, title: 'Owls' }))
  await userEvent.click(button('Close source'))
  await userEvent.click(button('Where data flow'))
  rerender(after(5, 'Birds'))
  await userEvent.click(button('Birds'))
  await userEvent.click(button('Source'))
  await expect.element(page.getByText(/The saved views changed/)).toBeVisible()
  await userEvent.click(button('Preview changes'))
  await userEvent.click(button('Save view'))
  expect(onSave).toHaveBeenCalledExactlyOnceWith(expect.objectContaining({ title: 'Owls' }), 0, false)
})

test('the source that somebody edits is offered when a colleague deletes its view', async () => {
  const after = (revision: number, views: readonly ViewDefinition[]) => (
    <ExampleWorkspace start={mapView.id} gateway={liveGateway({ revision, views })} />
  )
  const { rerender } = render(after(4, [sightingsView, mapView]))
  await userEvent.click(button('Source'))
  await userEvent.fill(page.getByRole('textbox', { name: 'Dashboard JSON' }), 'Half a thought')
  rerender(after(5, [sightingsView]))
  await expect.poll(() => findTexts(isLost).map(({ text }) => text)).toEqual(['Half a thought'])
  findTexts(isLost).forEach(({ id }) => dropText(id))
})

test('takes a view from an agent, unless somebody did something meanwhile', async () => {
  await page.viewport(1280, 800)
  const agent = createAgent()
  render(<ExampleWorkspace />)
  const workspace = 'Infrastructure views'
  const act = (action: string, ...args: readonly unknown[]) => agent.act({ steps: [{ ref: workspace, action, args }] })
  const prepare = async () => {
    const { steps } = await act('prepareCompose')
    return steps[0]?.changes?.[0]?.value
  }
  const composed = { ...sightingsView, id: 'owls', title: 'Owls' }
  expect(JSON.stringify(await act('readViewCatalog'))).toContain('rooted at the component')
  expect(await act('compose', composed)).toMatchObject({ ok: false })

  const token = await prepare()
  expect(await act('compose', composed, token)).toMatchObject({ ok: true })
  await expect.element(page.getByText('Preview · Save to load live readings.')).toBeVisible()
  expect(await act('compose', composed, token)).toMatchObject({ ok: true })

  const late = await prepare()
  await userEvent.click(button('Graph'))
  const refused = await act('compose', composed, late)
  expect(refused).toMatchObject({ ok: false })
  expect(JSON.stringify(refused)).toContain('This workspace changed while the view was being prepared.')
})
