import '#design/sheets.css'
import { type ComponentProps, createRef, type ReactElement, useReducer } from 'react'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { render } from '#src/lib/testing/render.tsx'
import { MwIcon } from '#design/icons/icon.tsx'
import type { DesignGraph } from '../design/design-graph.ts'
import { type DesignAction, designReducer } from '../design/design-reducer.ts'
import { resourceTypeIcon } from '../design/resource-types.ts'
import { connection, draftOf, provenance, resource, shop } from '../testing/designs.ts'
import { ConnectionEvidence } from './connection-evidence.tsx'
import { type CanvasHandle, InfrastructureCanvas } from './infrastructure-canvas.tsx'

type CanvasProps = Partial<ComponentProps<typeof InfrastructureCanvas>>

const edits = vi.fn<(action: DesignAction) => void>()
const on = { onSelect: vi.fn(), onSelectEdge: vi.fn(), onAdd: vi.fn(), onTemplates: vi.fn(), onConnectToNew: vi.fn() }
// A page that has to scroll in the middle of a drag loses it.
beforeEach(() => page.viewport(1200, 800))
afterEach(() => vi.clearAllMocks())

function Canvas({ graph = shop, ...rest }: CanvasProps) {
  const [draft, dispatch] = useReducer(designReducer, draftOf(graph))
  return (
    <div style={{ height: 500, width: 1000 }}>
      <InfrastructureCanvas
        graph={draft.graph}
        selected={null}
        selectedEdge={null}
        readOnly={false}
        renderIcon={type => <MwIcon name={resourceTypeIcon[type]} />}
        dispatch={action => {
          edits(action)
          dispatch(action)
        }}
        {...on}
        {...rest}
      />
    </div>
  )
}

const transform = () => document.querySelector<HTMLElement>('.react-flow__viewport')?.style.transform
/** The pointer aims at what stands still. */
async function show(canvas: ReactElement) {
  const view = render(canvas)
  await expect.poll(transform).not.toContain('translate(0px, 0px)')
  return view
}
const box = (name: string) => page.getByRole('button', { name: `Inspect ${name}` })
const dot = (name: string) => page.getByRole('button', { name, exact: true })
const focusOn = (name: string) => (dot(name).element() as HTMLElement).focus()
const menuOn = async (target: ReturnType<typeof box>) => {
  await userEvent.click(target, { button: 'right', position: { x: 12, y: 12 } })
  await expect.element(page.getByRole('menu')).toBeVisible()
  return page
    .getByRole('menuitem')
    .elements()
    .map(item => item.textContent?.trim())
}

test('a connection is drawn with the keys', async () => {
  const graph = { ...shop, nodes: [...shop.nodes, resource('files', 'files', { y: 200 })] }
  await show(<Canvas graph={graph} />)
  focusOn('Connect from api')
  await userEvent.keyboard('{Enter}')
  await expect.element(page.getByRole('status')).toHaveTextContent('Tab to a destination dot and press Enter.')
  const stops = [...document.querySelectorAll('[aria-label^="Connect to"][tabindex="0"]')]
  expect(stops.map(stop => stop.getAttribute('aria-label'))).toEqual(['Connect to web', 'Connect to files'])

  const outside = vi.fn()
  window.addEventListener('keydown', outside)
  await userEvent.keyboard('{Escape}')
  expect(page.getByRole('status').elements()).toEqual([])
  expect(outside).not.toHaveBeenCalled()
  await userEvent.keyboard('{Escape}')
  expect(outside).toHaveBeenCalledOnce()
  window.removeEventListener('keydown', outside)

  await userEvent.keyboard('{Enter}')
  focusOn('Connect to files')
  await userEvent.keyboard('{Enter}')
  expect(edits.mock.calls).toEqual([[{ type: 'connect', from: 'api', to: 'files' }]])
})

test('what the keys reach comes into view', async () => {
  const graph = { ...shop, nodes: [...shop.nodes, resource('files', 'files', { y: 4000 })] }
  const view = createRef<CanvasHandle>()
  const { host } = await show(<Canvas graph={graph} apiRef={view} />)
  view.current?.center(0, 0)
  const isInView = () => {
    const { top, bottom } = box('files').element().getBoundingClientRect()
    const canvas = host.firstElementChild?.getBoundingClientRect() ?? new DOMRect()
    return top >= canvas.top && bottom <= canvas.bottom
  }
  await expect.poll(isInView).toBe(false)
  await userEvent.keyboard('{Tab}')
  ;(box('files').element() as HTMLElement).focus()
  await new Promise(done => setTimeout(done, 100)) // the browser's own scrolling is undone
  await expect.poll(isInView).toBe(true)
})

test('the pointer draws, moves and opens', async () => {
  await show(<Canvas />)
  await expect.poll(() => document.querySelectorAll('.infra-edge-label').length).toBe(2)
  await userEvent.click(box('api'))
  expect(on.onSelect).toHaveBeenLastCalledWith('api')

  // Alt and an arrow key move a resource, and nothing else hears of it.
  await userEvent.keyboard('{Alt>}{ArrowLeft}{/Alt}')
  expect(edits).toHaveBeenLastCalledWith({ type: 'move', id: 'api', x: 296, y: 0 })

  await userEvent.dragAndDrop(box('db'), page.getByLabelText('Infrastructure graph'), {
    sourcePosition: { x: 20, y: 20 },
    targetPosition: { x: 500, y: 450 },
  })
  expect(edits).toHaveBeenLastCalledWith(expect.objectContaining({ type: 'move', id: 'db' }))

  await userEvent.dragAndDrop(dot('Connect from api'), dot('Connect to web'))
  expect(edits).toHaveBeenLastCalledWith({ type: 'connect', from: 'api', to: 'web' })
  await userEvent.dragAndDrop(dot('Connect from api'), page.getByLabelText('Infrastructure graph'), {
    targetPosition: { x: 200, y: 450 },
  })
  expect(on.onConnectToNew).toHaveBeenCalledWith('api', expect.anything())
  // A resource that can't be connected isn't the empty canvas.
  await userEvent.dragAndDrop(dot('Connect from web'), box('db'))
  expect(on.onConnectToNew).toHaveBeenCalledOnce()
})

test('the pointer meets what it aims at, however close other things lie', async () => {
  const nodes = [
    resource('web', 'website'),
    resource('docs', 'website', { y: 200 }),
    resource('api', 'service', { x: 400 }),
  ]
  const graph = { nodes: [...nodes, resource('mail', 'service', { x: 400, y: 300 })], edges: [connection('web>api')] }
  await show(<Canvas graph={graph} selectedEdge="web-api" />)
  // The half of a dot that lies over its box.
  await userEvent.dragAndDrop(dot('Connect from docs'), dot('Connect to api'), { targetPosition: { x: 11, y: 6 } })
  expect(edits).toHaveBeenLastCalledWith({ type: 'connect', from: 'docs', to: 'api' })

  // Both connections end at that dot now. Only the selected one is moved.
  const end = document.querySelector('[data-id="web-api"] .react-flow__edgeupdater-target') as Element
  await userEvent.dragAndDrop(end, box('mail'))
  expect(edits).toHaveBeenLastCalledWith({ type: 'reconnect', id: 'web-api', from: 'web', to: 'mail' })
  await userEvent.dragAndDrop(dot('Connect from docs'), box('mail'))
  expect(edits).toHaveBeenLastCalledWith({ type: 'connect', from: 'docs', to: 'mail' })
  // Its own label isn't hidden by it.
  await userEvent.click(dot('Connection from web to mail'))
  expect(on.onSelectEdge).toHaveBeenLastCalledWith('web-api', true)

  // Between the dashes of a line.
  const line = document.querySelector('[data-id="web-api"] .react-flow__edge-interaction') as SVGPathElement
  expect(getComputedStyle(line).strokeDasharray).toBe('none')
})

test('a drag draws again only the box that moves', async () => {
  const renderIcon = vi.fn<(type: string) => null>(() => null)
  await show(<Canvas renderIcon={renderIcon} />)
  await expect.poll(() => document.querySelectorAll('.infra-edge-label').length).toBe(2)
  renderIcon.mockClear()
  await userEvent.dragAndDrop(box('db'), page.getByLabelText('Infrastructure graph'), {
    sourcePosition: { x: 20, y: 20 },
    targetPosition: { x: 760, y: 260 },
    steps: 4,
  })
  await expect.poll(() => edits.mock.calls.length).toBe(1)
  expect(new Set(renderIcon.mock.calls.flat())).toEqual(new Set(['database']))
})

test('a planned connection is edited, an observed one explained', async () => {
  await show(<Canvas />)
  await userEvent.click(page.getByRole('button', { name: 'Connection from web to api' }))
  expect(on.onSelectEdge).toHaveBeenLastCalledWith('web-api', true)
  await userEvent.click(page.getByRole('button', { name: 'Configured connection from api to db' }))
  expect(on.onSelectEdge).toHaveBeenLastCalledWith(null)
  const dialog = page.getByRole('dialog', { name: 'Configured connection' })
  await expect.element(dialog).toHaveTextContent('api reads / writes db.')
  await expect.element(dialog).toHaveTextContent('Cloudflare configuration: workers.bindings')
})

test('a connection is explained whatever number was stored as its time', async () => {
  const checked = provenance.map(entry => ({ ...entry, checkedAt: 1e18 }))
  render(<ConnectionEvidence edge={connection('api>db', { evidence: 'configured', provenance: checked })} />)
  await expect.element(page.getByText('workers.bindings')).toBeVisible()
})

test('the menu knows what it was opened on', async () => {
  const graph: DesignGraph = { ...shop, edges: [connection('web>api')] }
  await show(<Canvas graph={graph} readOnly />)
  expect(await menuOn(box('web'))).toEqual(['Open resource', 'Remove resource'])
  await expect.element(page.getByRole('menuitem', { name: 'Remove resource' })).toHaveAttribute('aria-disabled', 'true')
  await userEvent.keyboard('{Escape}')
  expect(await menuOn(page.getByRole('button', { name: 'Connection from web to api' }))).toEqual([
    'Edit connection',
    'Remove connection',
  ])
  await userEvent.keyboard('{Escape}')
  expect(await menuOn(page.getByLabelText('Infrastructure graph'))).toEqual([
    'Add resource here',
    'Add template',
    'Fit graph',
  ])
})

test('connections of the resource under the pointer stand out', async () => {
  await show(<Canvas />)
  await userEvent.hover(box('web'))
  const traced = () =>
    [...document.querySelectorAll('.infra-edge-label')].map(label => label.getAttribute('data-traced'))
  await expect.poll(traced).toEqual(['true', 'false'])
  await userEvent.hover(page.getByRole('button', { name: 'Fit graph' }))
  expect(traced()).toEqual([null, null])
})

test('the view follows a canvas that shrinks, when the graph would be cut', async () => {
  const { host } = await show(<Canvas />)
  const frame = host.firstElementChild as HTMLElement
  const settled = async (width: number) => {
    frame.style.width = `${width}px`
    await new Promise(done => setTimeout(done, 400))
    return transform()
  }
  frame.style.width = '1000px'
  const fitted = await settled(1000)
  expect(await settled(980)).toBe(fitted)
  expect(await settled(1100)).toBe(fitted)
  // The graph is 860 wide and was fitted into 1000.
  frame.style.width = '860px'
  await expect.poll(transform).not.toBe(fitted)
})
