import '#design/sheets.css'
import { use } from 'react'
import { afterEach, expect, test, vi } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { checkExamples } from '#design/testing/check-examples.tsx'
import { defaultToaster } from '#kit/overlays/toast/toaster.ts'
import { createAgent } from '#src/agent/tools/create-agent.ts'
import { render } from '#src/lib/testing/render.tsx'
import * as settingsExamples from './project-settings.examples.tsx'

afterEach(() => page.viewport(414, 896))

const { Settings } = settingsExamples

test('everybody can use it in each of its states', () => checkExamples(settingsExamples))

test('Escape takes back a changed name, and closes the settings only then', async () => {
  const onOpenChange = vi.fn()
  const onSaveName = vi.fn(async () => {})
  render(<Settings onOpenChange={onOpenChange} onSaveName={onSaveName} />)
  const field = page.getByLabelText('Name')
  await userEvent.fill(field, 'Other')
  await userEvent.keyboard('{Escape}')
  await expect.element(field).toHaveValue('Offline release')
  expect(onOpenChange).not.toHaveBeenCalled()
  await userEvent.keyboard('{Escape}')
  await vi.waitFor(() => expect(onOpenChange).toHaveBeenCalledWith(false))
  await userEvent.fill(field, ' ')
  await userEvent.tab()
  await expect.element(field).toHaveValue('Offline release')
  expect(onSaveName).not.toHaveBeenCalled()
})

test('a copy that couldn’t be made keeps its dialog; one that was made closes the settings too', async () => {
  const onOpenChange = vi.fn()
  const onClone = vi.fn(async () => {})
  onClone.mockRejectedValueOnce(new Error('No room'))
  render(<Settings tab="advanced" canEdit={false} onOpenChange={onOpenChange} own={{ projectName: ' ', onClone }} />)
  await expect.element(page.getByRole('button', { name: 'Archive' })).toBeDisabled()
  await userEvent.click(page.getByRole('button', { name: 'Clone…' }))
  await expect.element(page.getByLabelText('New project name')).toHaveValue('Project copy')
  await userEvent.click(page.getByRole('button', { name: 'Clone project' }))
  await expect.poll(() => defaultToaster.toasts().map(({ title }) => title)).toEqual(['No room'])
  await userEvent.click(page.getByRole('button', { name: 'Clone project' }))
  await vi.waitFor(() => expect(onOpenChange).toHaveBeenCalledWith(false))
  expect(onClone.mock.calls).toEqual([['Project copy'], ['Project copy']])
})

test('a section whose code is still coming leaves the dialog open', async () => {
  await page.viewport(1000, 700)
  const coming = new Promise<never>(() => {})
  const Late = () => use(coming)
  render(<Settings memory={<Late />} />)
  const memory = page.getByRole('tab', { name: 'Memory' })
  await userEvent.click(memory)
  await expect.element(memory).toHaveAttribute('aria-selected', 'true')
  await expect.element(memory).toBeVisible()
})

test('agents find a setting by the tab that it is in', async () => {
  await page.viewport(1000, 700)
  render(<Settings />)
  await expect.element(page.getByRole('tab', { name: 'Memory' })).toBeVisible()
  const steps = [{ ref: 'Memory > Project instructions', action: 'expect', args: ['Write tests first.'] }]
  expect(await createAgent().act({ steps })).toMatchObject({ ok: true })
})
