import { expect, test, vi } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { checkExamples } from '#design/testing/check-examples.tsx'
import { RpcError } from '#frontend/live/rpc-error.ts'
import { sampleAccount } from '#modules/testing/sample-rows.ts'
import { renderWith } from '#src/backend/modules/testing/render-with.tsx'
import { render } from '#src/lib/testing/render.tsx'
import { fakeBackend } from '#src/records/testing/fake-backend.ts'
import { groupModelsByMaker, modelConnections } from './model-groups.ts'
import { ModelsPage } from './models-page.tsx'
import * as modelExamples from './models.examples.tsx'

vi.mock(import('#src/backend/backend.ts'), async original => ({ ...(await original()), currentProfileId: () => 'me' }))

const { Catalog, models } = modelExamples

test('everybody can use them', () => checkExamples({ examples: modelExamples.examples }))

const rowsOf = (query: string, descending = false) =>
  groupModelsByMaker(models, query, descending).map(({ label, rows }) => [label, ...rows.map(({ ids }) => ids.length)])

test('a name has one row for all gateways, and another for a second model on the same one', () => {
  const names = groupModelsByMaker(models, 'deep v', true).map(({ rows }) => rows.map(({ name }) => name))
  expect(names).toEqual([['DeepSeek V10', 'DeepSeek V9', 'DeepSeek V9']])
  expect(rowsOf('')).toEqual([
    ['Anthropic', 2, 1],
    ['DeepSeek', 1, 1, 1],
  ])
  expect(rowsOf('', true).map(([label]) => label)).toEqual(['DeepSeek', 'Anthropic'])
  expect(modelConnections(models.slice(3)).map(({ label }) => label)).toEqual(['Cloudflare'])
})

test('while searching, a connection’s switch turns only what was found', async () => {
  const onHiddenChange = vi.fn()
  render(<Catalog onHiddenChange={onHiddenChange} />)
  await expect.element(page.getByRole('status')).toHaveTextContent('5 of 6 selected')
  const search = page.getByRole('searchbox', { name: 'Search models' })
  await userEvent.fill(search, 'deep')
  const all = page.getByRole('checkbox', { name: 'Use the models found through Cloudflare' })
  await expect.element(all).toHaveAttribute('aria-checked', 'mixed')
  await expect.element(page.getByRole('checkbox', { name: 'Use DeepSeek V10 through Cloudflare' })).toBeVisible()
  await userEvent.click(all)
  await userEvent.click(all)
  expect(onHiddenChange.mock.calls).toEqual([[[]], [['deepseek/v10', 'deepseek/v9', 'deepseek/v9-fast']]])
  await userEvent.fill(search, 'zzz')
  await expect.element(page.getByText('No model matches “zzz”.', { exact: false })).toBeVisible()
  await userEvent.keyboard('{Escape}')
  await expect.element(search).toHaveValue('')
})

test('the last model stays, and a choice that couldn’t be saved can be sent again', async () => {
  const own = models.slice(3, 5).map(({ id, name, provider, gateway }) => ({
    id,
    name,
    maker: provider,
    gateway,
    contextTokens: 1,
  }))
  let account = sampleAccount('me')
  const setProfile = vi.fn((input: Record<string, unknown>): unknown => {
    account = { ...account, hiddenBotModels: input.hiddenBotModels as string[] }
    return { account, replacedAvatar: null }
  })
  setProfile.mockImplementationOnce(() => {
    throw new RpcError('BUSY', 'Too busy.', 503)
  })
  const backend = fakeBackend({
    'model.list': () => own,
    'model.status': () => null,
    'account.get': () => account,
    'account.setProfile': setProfile,
  })
  renderWith(backend, <ModelsPage />, 'me')
  await userEvent.click(page.getByRole('checkbox', { name: 'Use all models through Cloudflare' }))
  await expect.element(page.getByRole('alert')).toHaveTextContent('Keep at least one model selected.')
  expect(setProfile).not.toHaveBeenCalled()

  await userEvent.click(page.getByRole('button', { name: /DeepSeek/ }))
  const newest = page.getByRole('checkbox', { name: 'Use DeepSeek V10 through Cloudflare' })
  await userEvent.click(newest)
  await expect.element(page.getByRole('alert')).toHaveTextContent('Too busy.')
  await expect.element(newest).not.toBeChecked()
  await userEvent.click(page.getByRole('button', { name: 'Retry' }))
  await expect.element(page.getByRole('alert')).not.toBeInTheDocument()
  expect(account.hiddenBotModels).toEqual(['deepseek/v10'])
  await expect.element(newest).not.toBeChecked()
})
