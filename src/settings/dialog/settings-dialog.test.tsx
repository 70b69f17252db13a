import '#design/sheets.css'
import { afterEach, beforeEach, expect, test } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { checkExamples } from '#design/testing/check-examples.tsx'
import { createAgent } from '#src/agent/tools/create-agent.ts'
import { render } from '#src/lib/testing/render.tsx'
import * as dialogExamples from './settings-dialog.examples.tsx'

beforeEach(() => page.viewport(1280, 800))
afterEach(() => page.viewport(414, 896))

const { Settings } = dialogExamples
const heading = () => page.getByRole('heading', { level: 1 })
const search = page.getByRole('searchbox', { name: 'Search settings' })

test('everybody can use them', () => checkExamples(dialogExamples))

test('a few letters and Enter lead to a setting, again and again', async () => {
  render(<Settings />)
  await userEvent.fill(search, 'sensiti')
  await expect.element(heading()).toHaveTextContent('Results')
  await expect.element(page.getByRole('button', { name: 'Profile', exact: true })).not.toHaveAttribute('aria-current')
  await userEvent.keyboard('{Enter}')
  await expect.element(heading()).toHaveTextContent('Voice and video')
  await expect.element(search).toHaveValue('')
  const landed = () => document.querySelector('[data-landed]')?.getAttribute('data-setting')
  expect(landed()).toBe('voice-auto-sensitivity')
  await userEvent.fill(search, 'echo')
  await userEvent.click(page.getByRole('button', { name: 'Echo cancellation' }))
  await expect.poll(landed).toBe('voice-echo-cancellation')
})

test('Escape clears the search first, then closes', async () => {
  render(<Settings />)
  await userEvent.fill(search, 'zzz ')
  await expect.element(page.getByRole('status')).toHaveTextContent('Nothing for "zzz". Try another word.')
  await userEvent.keyboard('{Escape}')
  await expect.element(heading()).toHaveTextContent('Profile')
  await expect.element(search).toHaveValue('')
  await userEvent.keyboard('{Escape}')
  await expect.element(page.getByRole('dialog')).not.toBeInTheDocument()
})

test('where there is no room for the navigation, a select takes its place', async () => {
  render(<Settings page="models" />)
  await expect.element(search).toBeVisible()
  await page.viewport(600, 800)
  await expect.element(search).not.toBeInTheDocument()
  const select = page.getByRole('combobox', { name: 'Settings page' })
  await expect.element(select).toHaveTextContent('Models')
  await userEvent.click(select)
  await userEvent.click(page.getByRole('option', { name: 'Emoji' }))
  await expect.element(heading()).toHaveTextContent('Emoji')
})

test('what can’t be taken back happens only after a yes', async () => {
  render(<Settings />)
  const ask = page.getByRole('button', { name: 'Change' }).first()
  await userEvent.click(ask)
  await userEvent.click(page.getByRole('alertdialog').getByRole('button', { name: 'Cancel' }))
  await expect.element(page.getByRole('alertdialog')).not.toBeInTheDocument()
  await userEvent.click(ask)
  await userEvent.click(page.getByRole('alertdialog').getByRole('button', { name: 'Give' }))
  await expect.element(page.getByRole('dialog')).not.toBeInTheDocument()
})

test('agents find a setting by its page', async () => {
  render(<Settings page="server-archived" />)
  const steps = [{ ref: 'Archived projects > Change', action: 'press' }]
  expect(await createAgent().act({ steps })).toMatchObject({ ok: true })
})
