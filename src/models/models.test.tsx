import { expect, test } from 'vitest'
import { renderWith } from '#src/backend/modules/testing/render-with.tsx'
import { render } from '#src/lib/testing/render.tsx'
import { fakeBackend } from '#src/records/testing/fake-backend.ts'
import { brandStyle, makerBrand, makerOf } from './makers/model-makers.ts'
import { ProviderMark } from './makers/provider-mark.tsx'
import { groupModelsByMaker } from './shown-model.ts'
import { useModelNames } from './use-model-names.ts'

test.each([
  ['workers-ai/@cf/qwen/qwen3', 'workers-ai', 'alibaba'],
  ['workers-ai/@cf/meta/llama', 'workers-ai', 'meta'],
  ['deepseek/v4', 'deepseek-ai', 'deepseek'],
  ['zeta/quick', 'zeta', 'zeta'],
  ['constructor/x', 'constructor', 'constructor'],
])('%s of %s is made by %s', (id, provider, maker) => expect(makerOf({ id, provider })).toBe(maker))

test('who isn’t in the table is shown by a letter', () => {
  expect(makerBrand('zeta')).toEqual({ label: 'Zeta' })
  expect(brandStyle('openai')).toBeUndefined()
  const { host } = render(
    <>
      <ProviderMark provider="zeta" />
      <ProviderMark provider="xiaomi" />
      <ProviderMark provider="xiaomi" variant="mark" />
    </>,
  )
  expect(Array.from(host.children, mark => mark.textContent)).toEqual(['Z', 'Mi', 'X'])
})

test('Anthropic and OpenAI come first, the others by name; each maker’s models stay in order', () => {
  const models = ['xai/b', 'xai/a', 'openai/a', 'alibaba/a', 'qwen/b', 'anthropic/a'].map(id => ({
    id,
    name: id,
    provider: id.split('/')[0] ?? '',
  }))
  const groups = groupModelsByMaker(models).map(({ maker, models: made }) => [maker, ...made.map(({ id }) => id)])
  expect(groups).toEqual([
    ['anthropic', 'anthropic/a'],
    ['openai', 'openai/a'],
    ['alibaba', 'alibaba/a', 'qwen/b'],
    ['xai', 'xai/b', 'xai/a'],
  ])
})

test('models are named by the catalogue, or by their ids', async () => {
  const id = 'anthropic/claude-sonnet-5.5'
  const sonnet = { id, maker: 'anthropic', name: 'Sonnet', gateway: 'vercel', contextTokens: 1 }
  const backend = fakeBackend({ 'model.list': () => [sonnet] })
  let nameOf: ReturnType<typeof useModelNames> | undefined
  function Screen() {
    nameOf = useModelNames()
    return null
  }
  renderWith(backend, <Screen />)
  expect(nameOf?.(undefined)).toEqual({ name: 'Claude Sonnet 5.5', maker: 'anthropic' })
  expect(nameOf?.('vercel/zeta/quick-model')).toEqual({ name: 'Quick Model', maker: 'zeta' })
  await expect.poll(() => nameOf?.('')).toEqual({ name: 'Sonnet', maker: 'anthropic' })
})
