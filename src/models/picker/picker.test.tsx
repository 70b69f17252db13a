import '#design/sheets.css'
import { expect, test, vi } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { checkExamples } from '#design/testing/check-examples.tsx'
import { render } from '#src/lib/testing/render.tsx'
import { routingOptionId, routingOptions } from '../routing/routing-choice.ts'
import { routingPreset } from '../routing/routing-presets.ts'
import { ModelSaveField } from './model-save-field.tsx'
import { coveringExamples } from './picker.examples.tsx'

const model = (id: string, name: string) => ({ id, name, provider: id.split('/')[0] ?? '' })
const models = [
  model('zeta/quick', 'Quick'),
  model('zeta/slow', 'Slow'),
  model('openai/gpt-6-luna', 'GPT-6 Luna'),
  model('xai/grok-4.7', 'Grok 4.7'),
]
const button = (name: string) => page.getByRole('button', { name, exact: true })
const option = (name: string) => page.getByRole('option', { name, exact: true })
const search = page.getByRole('combobox', { name: 'Search models' })

function open(given: Partial<Parameters<typeof ModelSaveField>[0]> = {}) {
  const onEdit = vi.fn()
  const options = routingOptions.map(({ preset, label, description }) => ({
    value: routingOptionId(preset),
    name: label,
    description,
    editable: preset === 'custom',
    policy: routingPreset(preset, models),
  }))
  const onSave = vi.fn(async () => {})
  render(<ModelSaveField models={models} value="zeta/quick" onSave={onSave} routing={{ options, onEdit }} {...given} />)
  return { onEdit, onSave }
}

test('everybody can write a routing', () => checkExamples({ examples: {}, coveringExamples }))

test('a routing is chosen without closing the list, and saved only when asked to', async () => {
  const { onSave } = open()
  await userEvent.click(button('Model'))
  await userEvent.click(option('Balanced'))
  await expect.element(option('Edit routing for GPT-6 Luna')).toBeVisible()
  await expect.element(search).toHaveValue('')
  expect(onSave).not.toHaveBeenCalled()
  await userEvent.keyboard('{Escape}')
  await expect.element(button('Model')).toHaveTextContent('Balanced')
  await expect.element(button('Model')).toHaveFocus()
  await userEvent.click(button('Save'))
  expect(onSave).toHaveBeenCalledWith('router/balanced')
  await expect.element(button('Save')).not.toBeInTheDocument()
})

test('one’s own routing is not chosen but edited', async () => {
  const { onEdit } = open()
  await userEvent.click(button('Model'))
  await userEvent.click(option('Custom'))
  await userEvent.click(option('Edit routing for Quick'))
  expect(onEdit).toHaveBeenCalledExactlyOnceWith('custom-router')
  await expect.element(search).not.toBeInTheDocument()
  await expect.element(button('Model')).toHaveTextContent('Quick')
  expect(button('Save').query()).toBe(null)
})

test('a bot with its own routing has one button for that, and one for another model', async () => {
  const { onEdit } = open({ value: 'custom-router' })
  await userEvent.click(button('Routing settings'))
  expect(onEdit).toHaveBeenCalledWith('custom-router')
  await userEvent.click(button('Change model'))
  await userEvent.click(option('Custom'))
  await expect.element(option('Edit routing for Quick')).toBeVisible()
  await userEvent.click(option('Slow'))
  await expect.element(button('Model')).toHaveTextContent('Slow')
})

test('finds a model by words in any order; a hidden one only while the bot runs on it', async () => {
  open({ hidden: ['zeta/quick', 'zeta/slow'] })
  await userEvent.click(button('Model'))
  await expect.element(option('Quick')).toBeVisible()
  expect(option('Slow').query()).toBe(null)
  const popupHeight = () => page.getByRole('listbox').element().closest('[data-slot="combobox-content"]')?.clientHeight
  const before = popupHeight()
  expect(before).toBeGreaterThan(0)
  await userEvent.keyboard('luna openai')
  await expect.poll(() => page.getByRole('option').elements().length).toBe(1)
  expect(popupHeight()).toBe(before)
  await userEvent.keyboard('{Enter}')
  await expect.element(button('Model')).toHaveTextContent('OpenAI · GPT-6 Luna')
})

test('a model that is gone can’t be saved, and a refusal says why', async () => {
  const onSave = vi.fn().mockRejectedValue(new Error('Not yours.'))
  open({ value: 'zeta/gone', onSave })
  await expect.element(button('Model')).toHaveTextContent('Unavailable model')
  await expect.element(page.getByRole('alert')).toHaveTextContent('No longer available. Choose another.')
  await userEvent.click(button('Model'))
  await userEvent.click(option('Slow'))
  await userEvent.click(button('Save'))
  await expect.element(page.getByRole('alert')).toHaveTextContent('Not yours. Try again.')
})
