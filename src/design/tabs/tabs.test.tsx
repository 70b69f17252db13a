import '#design/sheets.css'
import { useState } from 'react'
import { expect, test } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { render } from '#src/lib/testing/render.tsx'
import { checkExamples } from '../testing/check-examples.tsx'
import * as tabsExamples from './tabs.examples.tsx'
import { MwTabsList, MwTabsTab, Tabs } from './tabs.tsx'

test('everybody can use them in each of their states', () => checkExamples(tabsExamples))

const Strip = ({ width }: { readonly width: number }) => {
  const [value, setValue] = useState('Tab 1')
  return (
    <div style={{ width }}>
      <button onClick={() => setValue('Tab 1')}>First</button>
      <Tabs value={value} onValueChange={setValue}>
        <MwTabsList>
          {[1, 2, 3, 4].map(number => (
            <MwTabsTab key={number} value={`Tab ${number}`}>
              Tab {number}
            </MwTabsTab>
          ))}
        </MwTabsList>
      </Tabs>
    </div>
  )
}
const list = page.getByRole('tablist')

test('a strip that is too narrow fades, and scrolls to the chosen tab and with the wheel', async () => {
  const { rerender } = render(<Strip width={600} />)
  await expect.element(list).toHaveAttribute('data-mw-fits')
  rerender(<Strip width={120} />)
  await expect.element(list).not.toHaveAttribute('data-mw-fits')
  await userEvent.click(page.getByRole('tab', { name: 'Tab 2' }))
  const isShown = () => {
    const tab = page.getByRole('tab', { name: 'Tab 2' }).element().getBoundingClientRect()
    return tab.right <= list.element().getBoundingClientRect().right
  }
  await expect.poll(isShown).toBe(true)
  const { scrollLeft } = list.element()
  list.element().dispatchEvent(new WheelEvent('wheel', { deltaY: 1000, cancelable: true }))
  await expect.poll(() => list.element().scrollLeft).toBeGreaterThan(scrollLeft)
})

test('the indicator slides for a person who chooses, not when the page does', async () => {
  render(<Strip width={600} />)
  const indicator = () => document.querySelector('[data-slot=tabs-indicator]')
  const moves = async (press: () => Promise<void>) => {
    const runs: string[] = []
    const note = (event: Event) => event instanceof TransitionEvent && runs.push(event.propertyName)
    list.element().addEventListener('transitionrun', note)
    await press()
    await expect.poll(() => indicator()?.getAnimations()).toEqual([])
    list.element().removeEventListener('transitionrun', note)
    return runs.includes('translate')
  }
  expect(await moves(() => userEvent.click(page.getByRole('tab', { name: 'Tab 3' })))).toBe(true)
  expect(await moves(() => userEvent.click(page.getByRole('button', { name: 'First' })))).toBe(false)
})
