import '#design/sheets.css'
import { afterEach, expect, test } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { render } from '#src/lib/testing/render.tsx'
import { checkExamples } from '../testing/check-examples.tsx'
import * as commandExamples from './command.examples.tsx'

afterEach(() => page.viewport(414, 896))

test('everybody can use it in each of its states', () => checkExamples(commandExamples))

test('it stays in its place in the window, however much it finds', async () => {
  await page.viewport(1200, 900)
  document.documentElement.classList.add('reduce-motion')
  render(commandExamples.coveringExamples.dialog)
  const style = getComputedStyle(page.getByRole('dialog', { name: 'Quick switcher' }).element())
  const place = () => [style.top, parseFloat(style.height) > 200]
  expect(place()).toEqual(['150px', true])
  await userEvent.fill(page.getByRole('combobox'), 'zzz')
  await expect.element(page.getByText('Nothing found')).toBeVisible()
  expect(place()).toEqual(['150px', false])
})

test('only a key that leads to the field shows where the focus is', async () => {
  const { host } = render(commandExamples.examples['on its own'])
  const surface = host.firstElementChild ?? host
  const outline = () => getComputedStyle(surface).outlineStyle
  await userEvent.click(page.getByRole('combobox'))
  expect(outline()).toBe('none')
  await userEvent.keyboard('{Tab}{Shift>}{Tab}{/Shift}')
  await expect.element(page.getByRole('combobox')).toHaveFocus()
  expect(outline()).toBe('solid')
})
