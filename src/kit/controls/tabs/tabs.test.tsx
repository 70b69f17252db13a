import type { ComponentProps } from 'react'
import { beforeEach, expect, test } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { createController } from '#kit/core/declaring/controller.ts'
import { withSource } from '#kit/core/state/change-source.ts'
import { render } from '#src/lib/testing/render.tsx'
import type { TabsApi } from './tabs-api.ts'
import { TabsIndicator, TabsList, TabsPanel, TabsRoot, TabsTab } from './tabs-parts.tsx'

/** What the tabs report, with the reasons. */
const reports: string[] = []
beforeEach(() => {
  reports.length = 0
})

type Props = ComponentProps<typeof TabsRoot> & {
  readonly values?: readonly string[]
  readonly tabs?: Readonly<Record<string, ComponentProps<typeof TabsTab>>>
  readonly panel?: Omit<ComponentProps<typeof TabsPanel>, 'value'>
  readonly followHover?: boolean
  readonly width?: number
}
/** Tabs a, b and c unless the values say otherwise. */
const Letters = ({ values = ['a', 'b', 'c'], tabs = {}, panel, followHover, width, ...props }: Props) => (
  <TabsRoot onValueChange={(value, { reason }) => reports.push(`${value} ${reason}`)} {...props}>
    <TabsList style={{ display: 'flex', overflow: 'auto', width, position: 'relative' }}>
      <TabsIndicator followHover={followHover} data-testid="indicator" />
      {values.map(value => (
        <TabsTab key={value} value={value} style={{ minWidth: 100, flexShrink: 0 }} {...tabs[value]}>
          {value}
        </TabsTab>
      ))}
    </TabsList>
    {values.map(value => (
      <TabsPanel key={value} value={value} {...panel}>
        panel {value}
      </TabsPanel>
    ))}
  </TabsRoot>
)

const tab = (name: string) => page.getByRole('tab', { name, exact: true })
const selected = () => document.querySelector('[role=tab][aria-selected=true]')?.textContent
const shown = () =>
  [...document.querySelectorAll('[role=tabpanel]:not([hidden])')].map(({ textContent }) => textContent)
const focused = () => document.activeElement?.textContent

test('without a choice the first enabled tab is selected at once, and nobody hears of it', async () => {
  render(<Letters tabs={{ a: { disabled: true } }} />)
  expect(selected()).toBe('b')
  expect(shown()).toEqual(['panel b'])
  await expect.element(tab('b')).toHaveAttribute('aria-controls', page.getByRole('tabpanel').element().id)
  expect(reports).toEqual([])
})

test('a default is selected when its tab comes, unless the person has chosen by then', async () => {
  const { rerender } = render(<Letters defaultValue="c" values={['a', 'b']} />)
  await expect.poll(selected).toBe('a')
  rerender(<Letters defaultValue="c" />)
  await expect.poll(selected).toBe('c')
  expect(reports).toEqual([])

  rerender(<Letters key="again" defaultValue="c" values={['a', 'b']} />)
  await userEvent.click(tab('b'))
  rerender(<Letters key="again" defaultValue="c" />)
  await expect.element(tab('c')).toBeVisible()
  expect(selected()).toBe('b')
})

test('when the selected tab goes, the first enabled one takes its place', async () => {
  const { rerender } = render(<Letters defaultValue="b" />)
  await expect.element(tab('b')).toHaveAttribute('tabindex', '0')
  rerender(<Letters defaultValue="b" values={['a', 'c']} />)
  await expect.poll(selected).toBe('a')
  expect(reports).toEqual(['a item-removed'])
})

test.each([
  { activation: 'automatic', expected: ['c list-navigation', 'a list-navigation'] },
  { activation: 'manual', expected: ['c item-press', 'a item-press'] },
] as const)('keys move between the tabs that can be seen: $activation', async ({ activation, expected }) => {
  const tabs = { b: { disabled: true }, d: { style: { display: 'none' } } }
  render(<Letters activation={activation} values={['a', 'b', 'c', 'd']} tabs={tabs} />)
  await userEvent.tab()
  await userEvent.keyboard('{ArrowRight}')
  expect(focused()).toBe('b')
  await userEvent.keyboard('{Enter}{Shift>}{ArrowRight}{/Shift}')
  expect(reports).toEqual([])
  await userEvent.keyboard('{ArrowRight}{Enter}{ArrowRight} ')
  expect(focused()).toBe('a')
  expect(reports).toEqual(expected)
})

test('links are followed as links, and select their tab only when they stay in the window', async () => {
  const link = { render: <a href="#b">b</a> }
  render(<Letters tabs={{ b: link }} />)
  document.addEventListener('click', event => event.preventDefault(), { once: true }) // opens no window
  await userEvent.click(tab('b'), { modifiers: ['Control'] })
  expect(selected()).toBe('a')
  tab('a').element().focus()
  await userEvent.keyboard('{ArrowRight}')
  expect(reports).toEqual(['b list-navigation'])
  expect(location.hash).toBe('#b')
  location.hash = ''
})

test('the panel that leaves stays until its transition has ended', async () => {
  const transition = { style: { transition: 'opacity 60s' }, className: 'leaving' }
  const style = document.head.appendChild(document.createElement('style'))
  style.textContent = '.leaving[data-ending-style] { opacity: 0 }'
  render(<Letters panel={transition} />)
  await userEvent.click(tab('c'))
  expect(shown()).toEqual(['panel a', 'panel c'])
  const leaving = page.getByText('panel a').element()
  expect(leaving.hasAttribute('data-ending-style')).toBe(true)
  expect(leaving.getAttribute('data-activation-direction')).toBe('right')
  for (const fading of leaving.getAnimations()) fading.finish()
  await expect.poll(shown).toEqual(['panel c'])
  style.remove()
})

test("the browser's search finds and opens what closed panels hold", async () => {
  render(<Letters hiddenUntilFound values={['a', 'b b']} />)
  const panel = page.getByText('panel b b')
  await expect.poll(() => panel.element().getAttribute('hidden')).toBe('until-found')
  expect(panel.element().id).toMatch(/-panel-b%20b$/)
  panel.element().dispatchEvent(new Event('beforematch', { bubbles: true }))
  await expect.poll(selected).toBe('b b')
  expect(reports).toEqual(['b b find-in-page'])
})

test('the indicator stands at the selected tab, or at the enabled one under the pointer', async () => {
  const { rerender } = render(<Letters defaultValue="b" followHover tabs={{ c: { disabled: true } }} />)
  const indicator = page.getByTestId('indicator').element() as HTMLElement
  const place = () => ['left', 'width'].map(side => indicator.style.getPropertyValue(`--active-tab-${side}`)).join(' ')
  await expect.poll(place).toBe('100px 100px')
  await userEvent.hover(tab('a'))
  expect(place()).toBe('0px 100px')
  await userEvent.hover(tab('c'))
  expect(place()).toBe('0px 100px')
  await userEvent.hover(page.getByRole('tabpanel'))
  expect(place()).toBe('100px 100px')
  rerender(<Letters followHover tabs={{ a: { style: { width: 130 } }, c: { disabled: true } }} />)
  await expect.poll(place).toBe('130px 100px')
})

test.each(['ltr', 'rtl'])('the selected tab is scrolled into view: %s', async dir => {
  const { rerender } = render(<Letters dir={dir} width={250} value="a" />)
  const isInView = (name: string) => {
    const list = page.getByRole('tablist').element().getBoundingClientRect()
    const box = tab(name).element().getBoundingClientRect()
    return box.left >= list.left - 1 && box.right <= list.right + 1
  }
  expect(isInView('c')).toBe(false)
  rerender(<Letters dir={dir} width={250} value="c" />)
  await expect.poll(() => isInView('c')).toBe(true)
  rerender(<Letters dir={dir} width={250} value="a" />)
  await expect.poll(() => isInView('a')).toBe(true)
})

test('what a person was looking at outlives what an agent looks up elsewhere', async () => {
  const controller = createController<TabsApi>()
  render(<Letters controller={controller} defaultValue="a" />)
  const panels = () => [...document.querySelectorAll('[role=tabpanel]')].map(({ textContent }) => textContent)
  const byAgent = (value: string) => withSource('agent', () => controller.select(value))
  byAgent('b')
  byAgent('c')
  await expect.poll(panels).toEqual(['panel a', 'panel c'])
  await userEvent.click(tab('a'))
  await expect.poll(panels).toEqual(['panel a'])
  await userEvent.click(tab('b'))
  await expect.poll(panels).toEqual(['panel b'])
})
