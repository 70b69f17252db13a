import '#design/sheets.css'
import { expect, test } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import type { Bot } from '#modules/bot/data.ts'
import { sampleBot } from '#modules/testing/sample-rows.ts'
import { renderWith } from '#src/backend/modules/testing/render-with.tsx'
import { fakeBackend } from '#src/records/testing/fake-backend.ts'
import { BotRoutingSettings } from './bot-routing-settings.tsx'

const model = (id: string, name: string) => ({ id, name, provider: id.split('/')[0] ?? '' })
const models = [model('zeta/quick', 'Quick'), model('openai/gpt-6-luna', 'GPT-6 Luna')]
const button = (name: string) => page.getByRole('button', { name, exact: true })
const option = (name: string) => page.getByRole('option', { name, exact: true })
const instructions = page.getByLabelText('Routing instructions')

function open(own: Partial<Bot>) {
  let bot = sampleBot('b1', { name: 'Quip', ...own })
  const updates: object[] = []
  const backend = fakeBackend({
    'bot.get': () => bot,
    'bot.update': changes => {
      updates.push(changes)
      return (bot = { ...bot, ...(changes.model ? { routing: undefined } : {}), ...changes })
    },
  })
  renderWith(backend, <BotRoutingSettings bot={{ id: 'b1', name: 'Quip' }} models={models} />, 'me')
  return updates
}

test('a ready-made routing can be saved as one’s own at once, and nothing written is lost unasked', async () => {
  const updates = open({ routing: { preset: 'balanced' } })
  await expect.element(button('Model')).toBeEnabled()
  await userEvent.click(button('Model'))
  await userEvent.click(option('Edit routing for GPT-6 Luna'))
  await expect.element(page.getByText('1 selected')).toBeVisible()
  await expect.element(button('Save for Quip')).toBeEnabled()
  await userEvent.fill(instructions, 'Always use Quick')
  await userEvent.keyboard('{Escape}')
  await userEvent.click(button('Keep editing'))
  const search = page.getByLabelText('Search routing models')
  await userEvent.fill(search, 'Luna')
  await userEvent.click(button('Match models to instructions'))
  await expect.element(page.getByText('Models and fallback updated.')).toBeVisible()
  await expect.element(search).toHaveValue('')
  await userEvent.click(button('Save for Quip'))
  await expect.element(button('Routing settings')).toHaveTextContent('Custom')
  const routing = { preset: 'custom', instructions: 'Always use Quick', fallback: 'zeta/quick', models: ['zeta/quick'] }
  expect(updates).toMatchObject([{ id: 'b1', routing }])
})

test('one’s own routing opens with nothing to save, and gives way to a single model', async () => {
  const updates = open({ routing: { preset: 'custom', instructions: 'Mine', models: ['zeta/quick'] } })
  await userEvent.click(button('Routing settings'))
  await expect.element(instructions).toHaveValue('Mine')
  await expect.element(page.getByText('Only used by this bot')).toBeVisible()
  await expect.element(button('Save for Quip')).toBeDisabled()
  await userEvent.click(button('Clear selection'))
  await expect
    .element(page.getByRole('alert'))
    .toHaveTextContent('Select at least one model for your bots. Choose a fallback from the selected models.')
  await userEvent.click(button('Cancel'))
  await userEvent.click(button('Discard changes'))
  await userEvent.click(button('Change model'))
  await userEvent.click(option('GPT-6 Luna'))
  await userEvent.click(button('Save'))
  await expect.poll(() => updates).toMatchObject([{ id: 'b1', model: 'openai/gpt-6-luna' }])
  expect(updates[0]).not.toHaveProperty('routing')
  await expect.element(button('Model')).toHaveTextContent('GPT-6 Luna')
})
