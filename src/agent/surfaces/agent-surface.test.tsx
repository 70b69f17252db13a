import '#design/sheets.css'
import { expect, test, vi } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { checkExamples } from '#design/testing/check-examples.tsx'
import { render } from '#src/lib/testing/render.tsx'
import * as surfaceExamples from './agent-surface.examples.tsx'
import { AgentSurface } from './agent-surface.tsx'
import type { A2uiAction, ComponentState, SurfaceHost } from './surface-host.ts'

test('everybody can use it with each of its parts', () => checkExamples(surfaceExamples))

type Part = { readonly component: string; readonly [property: string]: unknown }
type Parts = Readonly<Record<string, Part>>

const message = (kind: string, body: object) => ({ version: '1.0', [kind]: { surfaceId: 's', ...body } })
const write = (path: string, value: unknown) => message('updateDataModel', { path, value })

/** A surface whose root lists all parts, unless there is a root among them. */
function create(parts: Parts, dataModel: object = {}) {
  const root = { component: 'Stack', children: Object.keys(parts) }
  const components = Object.entries({ root, ...parts }).map(([id, part]) => ({ id, ...part }))
  return message('createSurface', { components, dataModel })
}

const at = (path: string) => ({ '@path': path })
const event = (name: string, context?: object) => ({ event: { name, context } })
const show = (parts: Parts, dataModel?: object, host: SurfaceHost = {}) =>
  render(<AgentSurface messages={[create(parts, dataModel)]} {...host} />)

const button = (name: string) => page.getByRole('button', { name })
const textOf = ({ host }: { readonly host: HTMLElement }) => host.innerText

test('what a person types goes along with the action, and outlives later data', async () => {
  const onAction = vi.fn<(action: A2uiAction) => void>()
  const onEdit = vi.fn()
  const first = create(
    {
      name: { component: 'Input', label: 'Name', value: at('/form/name') },
      go: { component: 'Button', label: 'Go', action: event('send', { who: at('form/name'), kind: 'x' }) },
    },
    { form: { name: 'Nora' } },
  )
  const surface = (...more: readonly object[]) => (
    <AgentSurface messages={[first, ...more]} onAction={onAction} onEdit={onEdit} />
  )
  const { rerender } = render(surface())
  await userEvent.fill(page.getByLabelText('Name'), 'Mara')
  expect(onEdit).toHaveBeenLastCalledWith('/form/name')
  await userEvent.click(button('Go'))
  expect(onAction.mock.lastCall?.[0]).toEqual({
    version: '1.0',
    action: {
      name: 'send',
      surfaceId: 's',
      sourceComponentId: 'go',
      timestamp: expect.stringMatching(/^\d{4}-.*\.\d{3}Z$/),
      context: { who: 'Mara', kind: 'x' },
    },
  })
  rerender(surface(write('/form/name', 'Bot')))
  await expect.element(page.getByLabelText('Name')).toHaveValue('Mara')
  rerender(surface(message('deleteSurface', {}), first))
  await expect.element(page.getByLabelText('Name')).toHaveValue('Nora')
})

test.each([
  [false, '{"form":{"id":1,"key":"k-123","note":"quiet"},"key":"k-123"}'],
  [true, '{"form":{"id":1}}'],
])('what was typed into private fields stays out of an action that others read: %s', async (isShared, context) => {
  const onAction = vi.fn<(action: A2uiAction) => void>()
  show(
    {
      key: { component: 'Input', label: 'Key', secret: true, multiline: true, value: at('/form/key') },
      note: { component: 'Input', label: 'Note', sensitive: true, value: at('/form/note') },
      go: { component: 'Button', label: 'Go', action: event('go', { form: at('/form'), key: at('/form/key') }) },
    },
    { form: { id: 1 } },
    { onAction, isShared },
  )
  await userEvent.fill(page.getByLabelText('Key'), 'k-123')
  await userEvent.fill(page.getByLabelText('Note'), 'quiet')
  expect(page.getByLabelText('Key').element()).toHaveProperty('type', 'password')
  await userEvent.click(button('Go'))
  expect(JSON.stringify(onAction.mock.lastCall?.[0].action.context)).toBe(context)
})

test('a host takes a private value beside the action', async () => {
  const [onAction, onPrivate] = [vi.fn(), vi.fn()]
  const go = (label: string, name: string) => ({ component: 'Button', label, action: event(name) })
  show(
    { save: go('Save', 'save'), drop: go('Drop', 'drop'), build: go('Build', 'constructor') },
    { key: 'k' },
    { onAction, privateActions: { save: { path: '/key', onAction: onPrivate }, drop: {} } },
  )
  await userEvent.click(button('Save'))
  expect(onPrivate.mock.lastCall?.[1]).toBe('k')
  await expect.element(button('Drop')).toBeDisabled()
  expect(onAction).not.toHaveBeenCalled()
  await userEvent.click(button('Build'))
  expect(onAction).toHaveBeenCalledOnce()
})

test('a button is enabled by exactly true, and a part is shown by exactly true', async () => {
  const go = (label: string, more: object) => ({ component: 'Button', label, action: event('go'), ...more })
  const shown = show(
    {
      free: go('Free', {}),
      yes: go('Yes', { enabled: at('/yes') }),
      text: go('Text', { enabled: at('/text') }),
      missing: go('Missing', { enabled: at('/missing') }),
      silent: { component: 'Button', label: 'Silent' },
      seen: { component: 'Text', text: 'Seen', visible: true },
      hidden: { component: 'Text', text: 'Hidden', visible: at('/missing') },
    },
    { yes: true, text: 'true' },
    { onAction: () => {} },
  )
  const enabled = Array.from(shown.host.querySelectorAll('button'), one => !one.disabled)
  expect(enabled).toEqual([true, true, false, false, false])
  expect(textOf(shown)).toContain('Seen')
  expect(textOf(shown)).not.toContain('Hidden')
})

test('a wrong number keeps back the actions that would send it', async () => {
  const onAction = vi.fn()
  show(
    {
      days: { component: 'NumberInput', label: 'Days', value: at('/values/days'), max: 30 },
      all: { component: 'Button', label: 'All', action: event('all', { values: at('/values') }) },
      other: { component: 'Button', label: 'Other', action: event('other', { other: at('/valuesElsewhere') }) },
    },
    { values: { days: 7 } },
    { onAction },
  )
  const days = page.getByLabelText('Days')
  await userEvent.fill(days, '31')
  await expect.element(page.getByText('Enter 30 or less.')).toBeVisible()
  await userEvent.click(button('All'))
  await expect.element(days).toHaveFocus()
  expect(onAction).not.toHaveBeenCalled()
  await userEvent.click(button('Other'))
  expect(onAction).toHaveBeenCalledOnce()
  await userEvent.fill(days, '1.50')
  await expect.element(days).toHaveValue('1.50')
  await userEvent.click(button('All'))
  expect(onAction.mock.lastCall?.[0]).toMatchObject({ action: { context: { values: { days: 1.5 } } } })
  await userEvent.fill(days, '')
  await userEvent.click(button('All'))
  expect(onAction.mock.lastCall?.[0]).toMatchObject({ action: { context: { values: { days: null } } } })
})

test('a choice shows at once what was picked', async () => {
  const onAction = vi.fn()
  const options = ['blue', 'red'].map(id => ({ id, title: id }))
  show(
    { color: { component: 'Choice', label: 'Color', options, picked: at('/color'), action: event('pick', { n: 1 }) } },
    {},
    { onAction },
  )
  await userEvent.click(button('Pick red'))
  await expect.element(page.getByText('Picked')).toBeVisible()
  expect(page.getByRole('button').elements()).toEqual([])
  expect(onAction.mock.lastCall?.[0]).toMatchObject({ action: { context: { n: 1, option: 'red' } } })
})

test('boxes and lists of options write what was chosen', async () => {
  const onAction = vi.fn()
  const options = [
    { value: 'a', label: 'Apple' },
    { value: 'p', label: 'Pear' },
  ]
  show(
    {
      fruit: { component: 'Select', label: 'Fruit', value: at('/fruit'), options },
      twice: { component: 'Select', label: 'Twice', options: [options[0], options[0]] },
      ripe: { component: 'Checkbox', label: 'Ripe', checked: at('/ripe') },
      go: { component: 'Button', label: 'Go', action: event('go', at('/')) },
    },
    {},
    { onAction },
  )
  await expect.element(page.getByText('These choices are unavailable')).toBeVisible()
  await userEvent.click(page.getByText('Ripe'))
  await userEvent.click(page.getByRole('combobox', { name: 'Fruit' }))
  await userEvent.click(page.getByRole('option', { name: 'Pear' }))
  await expect.element(page.getByRole('combobox', { name: 'Fruit' })).toHaveTextContent('Pear')
  await userEvent.click(button('Go'))
  expect(onAction.mock.lastCall?.[0]).toMatchObject({ action: { context: { fruit: 'p', ripe: true } } })
})

test('a template draws its component for each element', () => {
  const names = ['Mara', 'Nora', 'Ida']
  const shown = show(
    {
      root: { component: 'Stack', children: { componentId: 'name', path: 'people' } },
      name: { component: 'Text', text: at('name') },
    },
    { people: names.map(name => ({ name })) },
  )
  expect(textOf(shown).split(/\n+/)).toEqual(names)
})

test('parts that list each other, or far too many, do no harm', () => {
  const loop = show({
    root: { component: 'Stack', children: ['text', 'root', 'missing'] },
    text: { component: 'Text', text: 'Once' },
  })
  expect(textOf(loop).trim()).toBe('Once')

  const doubled = Array.from({ length: 30 }, (_, index) => [
    index === 0 ? 'root' : `s${index}`,
    { component: 'Stack', children: [`s${index + 1}`, `s${index + 1}`] },
  ])
  const { host } = show(Object.fromEntries(doubled))
  expect(host.querySelectorAll('*').length).toBeLessThan(20_000)
})

test.each<[Partial<ComponentState>, readonly string[], readonly string[]]>([
  [{ loading: true }, ['Loading Backups…'], ['Nightly', 'Retry']],
  [{ loading: true, hasData: true }, ['Refreshing Backups…', 'Nightly'], ['Retry']],
  [{ error: 'No.' }, ['Couldn’t load Backups', 'No.', 'Retry'], ['Nightly', 'kept']],
  [
    { error: 'No.', hasData: true, retryable: false },
    ['Couldn’t refresh Backups', 'No. The last reading is kept.', 'Nightly'],
    ['Retry'],
  ],
  [{ idle: 'Choose a server.', label: 'Copies' }, ['Copies', 'Choose a server.'], ['Nightly']],
])('the state %j of its data', (state, present, absent) => {
  const table = { component: 'Table', caption: 'Backups', columns: [{ label: 'Name' }], rows: [['Nightly']] }
  const componentStates = { table: { loading: false, hasData: false, ...state } }
  const text = textOf(show({ table }, {}, { componentStates, onRetryComponent: () => {} }))
  for (const words of present) expect(text).toContain(words)
  for (const words of absent) expect(text).not.toContain(words)
})

test('each row of a table has its own action, where its fields allow it', async () => {
  const onAction = vi.fn()
  const context = { file: at('name'), folder: at('/folder') }
  show(
    {
      files: {
        component: 'Table',
        columns: [{ label: 'Size', key: 'size' }],
        rows: at('/files'),
        rowAction: { label: 'Open', action: event('open', context), confirm: 'Opens it.' },
      },
    },
    { folder: 'docs', files: [{ size: 1, name: 'a.txt' }, { size: 2 }] },
    { onAction },
  )
  await expect.element(page.getByText('Action unavailable: row fields don’t match.')).toBeVisible()
  await expect.element(button('Open 1')).toHaveAttribute('data-agent-confirm', 'Opens it.')
  await userEvent.click(button('Open 1'))
  expect(onAction.mock.lastCall?.[0]).toMatchObject({ action: { context: { file: 'a.txt', folder: 'docs' } } })
})

test('exact times are shown as the reader writes them, anything else as it is', () => {
  const cells = ['2026-05-03T10:00:00Z', '2026-02-30T10:00:00Z', '2026-02-28T25:00:00Z', '2026-05-03']
  const { host } = show({
    made: { component: 'Table', columns: [{ label: 'Made', format: 'datetime' }], rows: cells.map(cell => [cell]) },
  })
  const shown = Array.from(host.querySelectorAll('td'), cell => cell.querySelector('time')?.dateTime ?? cell.innerText)
  expect(shown).toEqual(cells)
  expect(host.querySelectorAll('time').length).toBe(1)
  expect(host.querySelector('time')?.title).toContain(`(${cells[0]})`)
})

test('what came of a row takes the focus of the button that was pressed', async () => {
  const item = { title: 'Mara', action: { label: 'Invite', event: { name: 'invite', context: { who: at('/who') } } } }
  const onAction = vi.fn()
  const first = create(
    { people: { component: 'List', label: 'People', items: at('/items') } },
    { items: [item], who: 'm' },
  )
  const { rerender } = render(<AgentSurface messages={[first]} onAction={onAction} />)
  await userEvent.click(button('Invite Mara'))
  expect(onAction.mock.lastCall?.[0]).toMatchObject({ action: { name: 'invite', context: { who: 'm' } } })
  rerender(<AgentSurface messages={[first, write('/items/0/done', { label: 'Invited' })]} onAction={onAction} />)
  await expect.poll(() => document.activeElement?.textContent).toBe('Invited')
})

test('frames of libraries are folded, and the figures of a log and a number are short', () => {
  const frames = ['app', 'lib', 'lib', 'app', 'lib'].map(kind => ({ function: kind, library: kind === 'lib' }))
  const text = textOf(
    show({
      trace: { component: 'StackTrace', label: 'Error', frames },
      log: {
        component: 'LogView',
        label: 'Log',
        lines: [{ omitted: 1234 }, { omitted: 1 }, { omitted: 2, text: 'x' }],
      },
      small: { component: 'Stat', label: 'Rate', value: 0.012345, trend: [1] },
      large: { component: 'Stat', label: 'Sum', value: 1234.56789 },
    }),
  )
  const expected = [
    '2 library frames',
    '1 more library frame',
    '1,234 lines left out',
    '1 line left out',
    'x',
    '0.0123',
  ]
  for (const words of [...expected, '1234.568']) expect(text).toContain(words)
})

test('a graph is drawn by its host, which is told of a resource only where somebody listens', () => {
  const graph = { component: 'Graph', label: 'Resources', onSelect: event('select', { ignored: 1 }) }
  expect(textOf(show({ graph }))).toContain('This graph needs an authorized project host.')
  const onAction = vi.fn()
  const renderGraph = vi.fn(() => 'drawn')
  show({ graph }, {}, { renderGraph })
  expect(renderGraph.mock.lastCall).toMatchObject([{ label: 'Resources' }])
  expect(Object.keys((renderGraph.mock.lastCall as unknown as [object])[0])).toEqual(['component', 'label'])
  const selecting: SurfaceHost['renderGraph'] = ({ onSelect }) => <button onClick={() => onSelect?.('n1')}>n1</button>
  const { host } = show({ graph }, {}, { renderGraph: selecting, onAction })
  host.querySelector('button')?.click()
  expect(onAction.mock.lastCall?.[0]).toMatchObject({ action: { name: 'select', context: { nodeId: 'n1' } } })
})
