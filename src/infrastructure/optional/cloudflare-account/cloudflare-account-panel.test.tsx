import { expect, test, vi } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { render } from '#src/lib/testing/render.tsx'
import { accountNode, discoveryPage, liveAccount } from '../testing/live-account.ts'
import { CloudflareAccountPanel } from './cloudflare-account-panel.tsx'
import type { CloudflareConnection, DiscoveredResource } from './cloudflare-connection.ts'
import { discoverResources, isProjectResource } from './discover-resources.ts'

const button = (name: string) => page.getByRole('button', { name, exact: true })
const box = (name: string) => page.getByRole('checkbox', { name })
const text = (words: string) => page.getByText(words, { exact: false })

async function open(own: Partial<CloudflareConnection> = {}) {
  const connection = { ...liveAccount(own), onDiscovered: vi.fn() }
  render(<CloudflareAccountPanel connection={connection} />)
  await userEvent.click(button('Cloudflare account'))
  return connection
}

test('finds what is in the account, and applies what is chosen of it', async () => {
  const select = vi.fn(async () => {})
  const { onDiscovered } = await open({ select })
  await userEvent.click(button('Check connection'))
  await expect.element(text('Connected to Mara Lindqvist.')).toBeVisible()
  await userEvent.click(button('Discover infrastructure'))
  await expect.element(text('Discovery finished. Found 5 resources.')).toBeVisible()
  await expect.element(text('Queues could not be read.')).toBeVisible()
  await expect.element(box('sync')).not.toBeChecked()

  await userEvent.fill(page.getByRole('textbox', { name: 'Find a project resource' }), 'T')
  await expect.element(box('map')).not.toBeInTheDocument()
  await userEvent.click(box('tides'))
  await userEvent.clear(page.getByRole('textbox', { name: 'Find a project resource' }))
  await userEvent.click(box('sync'))
  await userEvent.click(button('Use selected resources'))
  await expect.element(text('Project infrastructure updated. 3 Cloudflare resources selected.')).toBeVisible()
  const groups = [{ nodeIds: ['photos'] }, { offset: 0, nodeIds: ['sync'] }, { offset: 1, nodeIds: ['tides'] }]
  expect(select).toHaveBeenCalledExactlyOnceWith('a1', groups, 2)
  expect(onDiscovered).toHaveBeenCalledOnce()
})

test('a stopped discovery keeps what it has found', async () => {
  let answer = () => {}
  const discover = vi.fn(async () => {
    await new Promise<void>(resolve => (answer = resolve))
    return discoveryPage(['map'], { nextOffset: 1 })
  })
  await open({ discover })
  await userEvent.click(button('Check connection'))
  await userEvent.click(button('Discover infrastructure'))
  await userEvent.click(button('Stop discovery'))
  answer()
  await expect.element(text('Discovery stopped. Found 2 resources.')).toBeVisible()
  expect(discover).toHaveBeenCalledOnce()
})

test('joins the pages of accounts, and chooses none of several', async () => {
  const pages = [
    {
      accounts: [
        { id: 'a1', name: 'Old' },
        { id: 'a2', name: 'Tidepool' },
      ],
      more: true,
    },
    {
      accounts: [
        { id: 'a1', name: 'New' },
        { id: 'a3', name: 'Reef' },
      ],
      more: false,
    },
  ]
  await open({ accounts: async number => pages[number - 1] ?? { accounts: [], more: false } })
  await userEvent.click(button('Check connection'))
  await userEvent.click(button('Load more accounts'))
  await expect.element(button('Load more accounts')).not.toBeInTheDocument()
  await expect.element(button('Discover infrastructure')).toBeDisabled()
  await userEvent.click(page.getByRole('combobox', { name: 'Account to inspect' }))
  expect(
    page
      .getByRole('option')
      .elements()
      .map(({ textContent }) => textContent),
  ).toEqual(['New', 'Tidepool', 'Reef'])
})

test('a failed sign-in or check says why, and an address of another kind is no link', async () => {
  await open({
    connect: async () => 'javascript:alert(1)',
    check: () => Promise.reject(new Error('The sign-in has ended.')),
  })
  await userEvent.click(button('Sign in with Cloudflare'))
  await expect.element(text('Finish signing in with Cloudflare')).toBeVisible()
  await expect.element(text('Open Cloudflare sign-in')).not.toBeInTheDocument()
  await userEvent.click(button('Check connection'))
  await expect.element(page.getByRole('alert')).toHaveTextContent('The sign-in has ended.')
})

test('nothing more can be chosen beside 200', async () => {
  const resources = Array.from({ length: 201 }, (_, index) => ({ id: `r${index}`, name: `r${index}`, kind: 'r2' }))
  await open({ resources: resources.slice(0, 200), discover: async () => discoveryPage(['map']) })
  await userEvent.click(button('Check connection'))
  await userEvent.click(button('Discover infrastructure'))
  await expect.element(box('map')).toBeDisabled()
  await userEvent.click(button('Clear selection'))
  await expect.element(box('map')).toBeEnabled()
})

test.each([
  ['Discovery did not advance.', discoveryPage(['map'], { nextOffset: 0 })],
  ['Cloudflare repeated a discovery page.', discoveryPage(['map'], { continuations: [{ offset: 0 }] })],
])('no provider keeps a discovery running: %s', async (sentence, answer) => {
  const found: (readonly DiscoveredResource[])[] = []
  const discovery = discoverResources({
    accountId: 'a1',
    discover: async () => answer,
    kept: [],
    isStopped: () => false,
    onProgress: ({ resources }) => found.push(resources),
  })
  await expect(discovery).rejects.toThrow(sentence)
  expect(found).toEqual([[expect.objectContaining({ id: 'map', offset: 0 })]])
})

test.each([
  [true, { product: 'accounts', collection: 'accounts.get' }],
  [false, { product: 'accounts', collection: 'accounts.list' }],
  [true, { product: 'zones', path: { account_id: 'a1', zone_id: 'z1' } }],
  [false, { product: 'dns', path: { zone_id: 'z1' } }],
  [true, { path: { account_id: 'a1', script_name: 'map' } }],
  [false, {}],
])('%s: %j belongs to a project', (expected, binding) => {
  expect(isProjectResource(accountNode('n', binding))).toBe(expected)
})
