import { expect, test, vi } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { checkExamples } from '#design/testing/check-examples.tsx'
import { render } from '#src/lib/testing/render.tsx'
import * as connectorExamples from './connectors.examples.tsx'
import type { ConnectorRowData, ConnectorSource, DirectoryListing } from './connector-source.ts'
import { ConnectorList } from './list/connector-list.tsx'

const { rows, directory } = connectorExamples

test('everybody can use them', () => checkExamples(connectorExamples))

const button = (name: string) => page.getByRole('button', { name, exact: true })
const field = (name: string) => page.getByRole('textbox', { name, exact: true })

/** A list whose connectors change as those of a backend do. */
function show(
  given: Pick<ConnectorSource, 'onDiscoverAgent'> = {},
  props: { readonly fixed?: boolean; readonly disabled?: boolean } = {},
) {
  let items = rows
  const source = {
    get items() {
      return items
    },
    onConnect: vi.fn<ConnectorSource['onConnect']>(async () => {}),
    onCheck: vi.fn(async () => {}),
    onRemove: vi.fn(async () => {}),
    onRefresh: vi.fn(async () => items),
    onSearch: vi.fn<(query: string) => Promise<readonly DirectoryListing[]>>(async () => directory),
    onAdd: vi.fn(async ({ name, url }: { readonly name: string; readonly url: string }) => {
      const added: ConnectorRowData = { name, url, status: 'needs_sign_in', tools: [], signedIn: false }
      items = [{ ...added, name: name.toLowerCase().replaceAll(' ', '') }, ...items]
    }),
    ...given,
  }
  render(<ConnectorList connectors={source} {...props} />)
  return source
}

test('each state is told in words and has its own way on', async () => {
  const source = show()
  const list = page.getByRole('list', { name: 'Connectors list' })
  for (const line of [
    'Connected · handbook.example.com · 2 tools',
    'Needs a sign-in',
    'Couldn’t connect: The server didn’t answer',
    'Connected · triage.example.com · 1 skill',
  ])
    await expect.element(list.getByText(line)).toBeVisible()
  await userEvent.click(button('Tools from handbook'))
  await expect.element(page.getByRole('list', { name: 'handbook reads' })).toHaveTextContent('search')
  await expect.element(page.getByRole('list', { name: 'handbook changes' })).toHaveTextContent('write')

  await userEvent.click(button('Connect issues'))
  await expect.element(list.getByText('Finish signing in in your browser. This updates by itself.')).toBeVisible()
  await userEvent.click(button('Cancel'))
  await expect.element(list.getByText('Needs a sign-in')).toBeVisible()

  source.onConnect.mockRejectedValueOnce(new Error('Couldn’t start OAuth sign-in for this connector.'))
  await userEvent.click(button('Reconnect oldTracker'))
  await expect.element(list.getByRole('alert')).toHaveTextContent('Couldn’t start OAuth sign-in')
  source.onConnect.mockResolvedValueOnce(false)
  await userEvent.click(button('Reconnect oldTracker'))
  await expect.element(list.getByRole('alert')).not.toBeInTheDocument()
  await expect.element(button('Cancel')).not.toBeInTheDocument()
})

test('who may only look can still ask how a connector is', async () => {
  const source = show({}, { disabled: true })
  await expect.element(button('Connect issues')).toBeDisabled()
  await expect.element(button('Add connector')).not.toBeInTheDocument()
  await userEvent.click(button('Check weather'))
  await userEvent.click(button('More for handbook'))
  expect(
    page
      .getByRole('menuitem')
      .elements()
      .map(item => item.textContent),
  ).toEqual(['Check again'])
  await userEvent.click(page.getByRole('menuitem'))
  expect(source.onCheck.mock.calls).toEqual([['weather'], ['handbook']])
})

test('a service is added under a free name and connected by the name that it is stored under', async () => {
  const source = show()
  await userEvent.click(button('Add connector'))
  await expect.element(page.getByRole('list', { name: 'Directory' })).toHaveTextContent('Added')
  await userEvent.click(button('About Tides'))
  await expect.element(page.getByRole('dialog')).toHaveTextContent('Run by tides.example.com')
  await userEvent.click(button('Connectors'))

  source.onAdd.mockRejectedValueOnce(new Error('The connector wasn’t added. Try again.'))
  await userEvent.click(button('Add Notion'))
  await expect.element(page.getByRole('alert')).toHaveTextContent('The connector wasn’t added.')
  await userEvent.click(button('Add a custom one'))
  await userEvent.fill(field('Name'), 'Old tracker')
  await userEvent.fill(field('Remote MCP server link'), 'https://tracker.example.com')
  await userEvent.click(button('Add'))
  await expect.element(page.getByRole('alert')).toHaveTextContent('There’s already a connector named Old tracker.')
  await userEvent.fill(field('Name'), 'New tracker')
  await userEvent.keyboard('{Enter}')
  await expect.poll(() => source.onConnect.mock.calls).toEqual([['newtracker', undefined]])
  await expect.element(page.getByRole('dialog')).not.toBeInTheDocument()
})

test('only the answer to what was typed last is shown', async () => {
  const answers = new Map<string, (found: readonly DirectoryListing[]) => void>()
  const source = show()
  source.onSearch.mockImplementation(query => new Promise(resolve => answers.set(query, resolve)))
  await userEvent.click(button('Add connector'))
  await expect.poll(() => answers.has('')).toBe(true)
  const search = page.getByRole('searchbox', { name: 'Search connectors' })
  await userEvent.fill(search, 'tid')
  await expect.poll(() => answers.has('tid')).toBe(true)
  answers.get('tid')?.(directory.slice(2))
  await expect.element(button('Add Tides')).toBeVisible()
  answers.get('')?.(directory)
  await expect.element(button('Add Notion')).not.toBeInTheDocument()
  expect(source.onSearch).toHaveBeenCalledTimes(2)
})

test('an agent shows its card first, and its key goes only where it is needed', async () => {
  const onDiscoverAgent = vi.fn<NonNullable<ConnectorSource['onDiscoverAgent']>>()
  const source = show({ onDiscoverAgent })
  await userEvent.click(button('Add connector'))
  await userEvent.click(page.getByRole('tab', { name: 'A2A agent' }))
  await userEvent.fill(field('Agent URL'), 'http://agent.example.com')
  await userEvent.click(button('Discover'))
  await expect.element(page.getByRole('alert')).toHaveTextContent('The agent link starts with https://.')
  expect(onDiscoverAgent).not.toHaveBeenCalled()

  const skills = [{ id: 'a', name: 'Answer', description: '', tags: [] }]
  const url = 'https://agent.example.com'
  onDiscoverAgent.mockResolvedValue({
    name: 'Helper',
    description: '',
    version: '1',
    url,
    protocolVersion: '',
    streaming: false,
    skills,
  })
  await userEvent.fill(field('Agent URL'), url)
  await userEvent.click(button('Discover'))
  await expect.element(page.getByRole('group', { name: 'Discovered agent' })).toHaveTextContent('1 skill')
  await expect.element(field('Name')).toHaveValue('Helper')

  await userEvent.click(page.getByRole('tab', { name: 'Bearer token' }))
  await userEvent.fill(page.getByLabelText('Bearer token', { exact: true }).last(), ' secret ')
  await userEvent.click(page.getByRole('tab', { name: 'API key' }))
  await userEvent.fill(field('Header name'), '1-Key')
  await userEvent.click(button('Add agent'))
  await expect.element(page.getByRole('alert')).toHaveTextContent('Use a valid HTTP header name')
  await userEvent.fill(field('Header name'), '')
  await userEvent.click(button('Add agent'))
  await expect
    .poll(() => source.onAdd.mock.calls)
    .toEqual([
      [
        { name: 'Helper', url, protocol: 'a2a' },
        { auth: { kind: 'apiKey', header: 'X-API-Key' }, token: 'secret' },
      ],
    ])
  await expect.element(page.getByRole('dialog')).not.toBeInTheDocument()
  expect(source.onConnect).not.toHaveBeenCalled()
})
