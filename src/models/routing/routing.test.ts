import { expect, test } from 'vitest'
import { matchModelsToInstructions, previewRouting } from './routing-aids.ts'
import { fitRoutingToModels, routingFromWire, routingProblems, routingWireForm } from './routing-choice.ts'
import { routingPreset } from './routing-presets.ts'

const model = (id: string, name = id) => ({ id, name })
const grok = model('xai/grok-4.7', 'Grok 4.7')
const luna = model('openai/gpt-6-luna', 'GPT-6 Luna')
const sol = model('openai/gpt-6.1-sol', 'GPT-6.1 Sol')
const other = model('zeta/quick', 'Quick')

test('a preset names its own models, and falls back to one that works', () => {
  const balanced = routingPreset('balanced', [other, sol, luna, grok])
  expect(balanced).toMatchObject({
    candidates: [other.id, sol.id, luna.id, grok.id],
    fallback: luna.id,
    uses: { [grok.id]: 'Conversation', [luna.id]: 'Everyday work', [sol.id]: 'Complex tasks' },
  })
  expect(balanced.prompt).toMatch(/^Use only these models: Grok 4\.7, GPT-6 Luna, GPT-6\.1 Sol\.\n\nUse Grok/)

  const strange = routingPreset('balanced', [other])
  expect(strange.prompt.split('\n\n')).toEqual([
    'Use only these models: Quick.',
    'For tasks outside these categories, use Quick. Use Quick as the fallback. Do not use models outside the list above.',
  ])
  expect(routingPreset('faster', [grok]).fallback).toBe(grok.id)
  expect(routingPreset('cost', [])).toMatchObject({ fallback: '', prompt: /the selected fallback/ })
})

test.each(['anthropic/claude-haiku-5.5', 'anthropic/claude-haiku-5-5'])('a preset finds its model as %s', id => {
  expect(routingPreset('faster', [model(id)]).uses).toEqual({ [id]: 'Quick text' })
})

test('tells each problem, in order', () => {
  const choice = { preset: 'custom', candidates: [luna.id], fallback: luna.id, prompt: 'Go', uses: {} } as const
  expect(routingProblems(choice, [luna])).toEqual([])
  expect(routingProblems({ ...choice, candidates: [], prompt: ' ' }, [luna])).toEqual([
    'Select at least one model for your bots.',
    'Write routing instructions of at most 2,000 characters.',
    'Choose a fallback from the selected models.',
  ])
  expect(routingProblems({ ...choice, candidates: [luna.id, luna.id], prompt: 'x'.repeat(2001) }, [])).toEqual([
    'Select each model once.',
    'Remove unavailable models before saving.',
    'Write routing instructions of at most 2,000 characters.',
  ])
})

test('what is stored keeps the models that the instructions count on', () => {
  const many = Array.from({ length: 25 }, (_, index) => model(`zeta/m${index}`))
  const stored = routingWireForm(routingPreset('balanced', [...many, grok, luna, sol]))
  expect(stored.models).toHaveLength(20)
  expect(stored.models?.slice(-4)).toEqual(['zeta/m16', grok.id, luna.id, sol.id])
  expect(stored).toMatchObject({ preset: 'balanced', fallback: luna.id })
  const blank = { preset: 'faster', candidates: [' '], fallback: ' ', prompt: ' ', uses: {} } as const
  expect(routingWireForm(blank)).toEqual({ preset: 'fast' })
})

test('what is stored is shown with a fallback that fits', () => {
  expect(routingFromWire(undefined, [luna])).toBeUndefined()
  expect(
    routingFromWire({ preset: 'quality', models: [sol.id, luna.id], fallback: grok.id }, [luna, sol]),
  ).toMatchObject({
    preset: 'cost',
    candidates: [sol.id, luna.id],
    fallback: sol.id,
    uses: { [luna.id]: 'Harder tasks' },
  })
  const custom = routingFromWire({ preset: 'custom', instructions: 'Mine', models: [sol.id, luna.id] }, [luna, sol])
  expect(custom).toMatchObject({ prompt: 'Mine', uses: { [luna.id]: 'Everyday work' } })
  expect(custom && fitRoutingToModels(custom, [luna.id, other.id])).toMatchObject({
    candidates: [luna.id],
    fallback: luna.id,
  })
})

test('instructions select the models that they name, and an example shows what it would get', async () => {
  const models = [luna, sol, grok]
  const choice = routingPreset('balanced', models)
  const matched = await matchModelsToInstructions(choice, 'Always OPENAI/gpt-6-luna', models)
  expect(matched).toMatchObject({ preset: 'custom', candidates: [luna.id], fallback: luna.id })
  const unnamed = await matchModelsToInstructions(matched, 'The best', models)
  expect(unnamed.candidates).toEqual([luna.id])

  expect(await previewRouting(choice, 'Ask xai/grok-4.7', models)).toEqual({
    model: grok.id,
    fallback: false,
    reason: 'Matched Grok 4.7 from the sample message.',
  })
  expect(await previewRouting(matched, 'Ask xai/grok-4.7', models)).toEqual({
    model: luna.id,
    fallback: true,
    reason: 'Selected GPT-6 Luna using the custom routing fallback.',
  })
})
