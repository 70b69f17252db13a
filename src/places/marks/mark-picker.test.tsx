import { useState } from 'react'
import { expect, test, vi } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { checkExamples } from '#design/testing/check-examples.tsx'
import '#design/sheets.css'
import { render } from '#src/lib/testing/render.tsx'
import { MarkButton } from './mark-button.tsx'
import { markColorText } from './mark-colors.ts'
import * as marksExamples from './marks.examples.tsx'
import type { PlaceMark } from './place-mark.ts'

test('everybody can use them in each of their states', () => checkExamples(marksExamples))

test('colours from elsewhere leave an icon as it is', () => {
  expect(markColorText('teal')).toMatch(/^var\(/)
  expect(markColorText('cyan')).toBeUndefined()
})

test('a colour is chosen for the icon before it, though that is still being saved', async () => {
  const onChange = vi.fn()
  render(<MarkButton mark={{ icon: 'folder' }} fallback="hash" onChange={onChange} />)
  await userEvent.click(page.getByRole('button', { name: 'Change icon and color' }))
  await userEvent.click(page.getByRole('option', { name: 'Database' }))
  await userEvent.click(page.getByRole('option', { name: 'Teal' }))
  expect(onChange).toHaveBeenLastCalledWith({ icon: 'database', color: 'teal' })
})

test('a place is marked by keys and presses', async () => {
  const chosen: (PlaceMark | undefined)[] = []
  function Place() {
    const [mark, setMark] = useState<PlaceMark>()
    const change = (next: PlaceMark | undefined) => {
      chosen.push(next)
      setMark(next)
    }
    return <MarkButton mark={mark} fallback="hash" onChange={change} />
  }
  render(<Place />)
  const picker = page.getByRole('dialog', { name: 'Icon and color' })
  const search = picker.getByRole('textbox', { name: 'Search icons' })

  await userEvent.click(page.getByRole('button', { name: 'Change icon and color' }))
  await expect.element(search).toHaveFocus()
  await expect.element(picker.getByRole('button', { name: 'Reset icon and color' })).toBeDisabled()
  await userEvent.keyboard('xyz ')
  await expect.element(picker).toHaveTextContent('No icons match “xyz”')
  await userEvent.fill(search, 'chart')
  const endOfWord = new KeyboardEvent('keydown', { key: 'Enter', isComposing: true, bubbles: true })
  search.element().dispatchEvent(endOfWord)
  await userEvent.keyboard('{Enter}')
  await userEvent.keyboard('{ArrowDown}{ArrowRight}{Enter}')
  await userEvent.click(picker.getByRole('option', { name: 'Teal' }))
  await userEvent.click(picker.getByRole('option', { name: 'No color' }))
  await userEvent.click(picker.getByRole('button', { name: 'Reset icon and color' }))
  await expect.element(picker).not.toBeInTheDocument()
  expect(chosen).toEqual([
    { icon: 'chart-bar' },
    { icon: 'chart-line' },
    { icon: 'chart-line', color: 'teal' },
    { icon: 'chart-line' },
    undefined,
  ])

  await userEvent.click(page.getByRole('button', { name: 'Change icon and color' }))
  await expect.element(search).toHaveValue('')
})
