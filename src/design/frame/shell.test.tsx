import '#design/sheets.css'
import { afterEach, expect, test } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { render } from '#src/lib/testing/render.tsx'
import { checkExamples } from '../testing/check-examples.tsx'
import { MwShellHeader } from './shell-header.tsx'
import { MwShellAside, MwShellCard, MwShellMain } from './shell-panes.tsx'
import { MwShellScrollPane } from './shell-scroll.tsx'
import { MwShellSidebarPanel, MwShellSidebarToggle } from './shell-sidebar-panel.tsx'
import * as shellExamples from './shell.examples.tsx'
import { Shell } from './shell.tsx'

afterEach(() => page.viewport(414, 896))

test('everybody can use it in each of its states', () => checkExamples(shellExamples))

test('a closed sidebar keeps what was typed in it', async () => {
  render(
    <Shell>
      <MwShellSidebarToggle />
      <MwShellSidebarPanel>
        <input aria-label="Search" />
      </MwShellSidebarPanel>
    </Shell>,
  )
  const toggle = page.getByRole('button', { name: 'Sidebar' })
  const field = page.getByLabelText('Search')
  await userEvent.fill(field, 'ships')
  await expect.element(toggle).toHaveAttribute('title', 'Hide sidebar')
  await userEvent.click(toggle)
  await expect.element(toggle).toHaveAttribute('title', 'Show sidebar')
  await expect.element(field).not.toBeVisible()
  await userEvent.click(toggle)
  await expect.element(field).toBeVisible()
  await expect.element(field).toHaveValue('ships')
})

test('a sidebar that the page keeps open stays open', async () => {
  render(
    <Shell sidebarOpen={false}>
      <MwShellSidebarToggle />
    </Shell>,
  )
  const toggle = page.getByRole('button', { name: 'Sidebar' })
  await userEvent.click(toggle)
  await expect.element(toggle).toHaveAttribute('title', 'Show sidebar')
})

test('on a Mac, the buttons of a pane that covers another can be pressed', () => {
  render(
    <div className="mac">
      <Shell>
        <MwShellAside>
          <MwShellHeader data-slot="pane-header">
            <button type="button">Close</button>
          </MwShellHeader>
        </MwShellAside>
      </Shell>
    </div>,
  )
  // Where the pane below moves the window, the system would take the press.
  expect(getComputedStyle(page.getByText('Close').element()).getPropertyValue('-webkit-app-region')).toBe('no-drag')
})

test('what scrolls leaves room for a header that lies over it', async () => {
  const pane = (header: 'overlay' | 'flow' | undefined, lines = 1) => (
    <div style={{ display: 'flex', height: 400 }}>
      <MwShellMain>
        {header && (
          <MwShellHeader placement={header}>
            <div style={{ height: 30 * lines }}>Header</div>
          </MwShellHeader>
        )}
        <MwShellScrollPane aria-label="Messages">Text</MwShellScrollPane>
      </MwShellMain>
    </div>
  )
  const { rerender } = render(pane('overlay'))
  const main = page.getByRole('main').element()
  const messages = page.getByRole('region', { name: 'Messages' })
  const room = () => messages.element().getBoundingClientRect().top - main.getBoundingClientRect().top
  expect(room()).toBe(48)
  rerender(pane('overlay', 2))
  await expect.poll(room).toBe(73)
  rerender(pane('flow'))
  expect(main.getAttribute('style')).toBe('')
  rerender(pane(undefined))
  expect(room()).toBe(0)
})

test('panes stand side by side, and one above the other in a narrow window', async () => {
  const { host } = render(
    <MwShellCard style={{ height: 200 }}>
      <MwShellMain>Main</MwShellMain>
      <MwShellMain hiddenOnNarrow>Beside</MwShellMain>
    </MwShellCard>,
  )
  const look = () => {
    const [card, , beside] = host.querySelectorAll('div, main')
    return card && beside && [getComputedStyle(card).flexDirection, getComputedStyle(beside).display]
  }
  await page.viewport(769, 600)
  expect(look()).toEqual(['row', 'flex'])
  await page.viewport(768, 600)
  expect(look()).toEqual(['column', 'none'])
})
