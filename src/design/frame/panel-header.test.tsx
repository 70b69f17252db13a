import '#design/sheets.css'
import { expect, test } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { render } from '#src/lib/testing/render.tsx'
import { MwPanelHeaderSearch } from './panel-header-search.tsx'
import { MwPanelHeaderActions, MwPanelHeaderTitle, PanelHeader } from './panel-header.tsx'

const header = (width: number) => (
  <div style={{ width }}>
    <PanelHeader>
      <MwPanelHeaderTitle>general</MwPanelHeaderTitle>
      <MwPanelHeaderActions>
        <MwPanelHeaderSearch label="Search in general">
          <div>
            <input aria-label="Search" />
          </div>
        </MwPanelHeaderSearch>
      </MwPanelHeaderActions>
    </PanelHeader>
  </div>
)
const title = page.getByText('general')
const field = page.getByLabelText('Search', { exact: true })
const button = page.getByRole('button', { name: 'Search in general' })

test('in a narrow header the search takes the place of the title while it is used', async () => {
  await page.viewport(1200, 600)
  render(header(640))
  await expect.element(field).not.toBeVisible()
  await userEvent.click(button)
  await expect.element(field).toHaveFocus()
  await expect.element(title).not.toBeVisible()
  await userEvent.keyboard('ship{Escape}')
  await expect.element(field).toHaveFocus()
  await userEvent.clear(field)
  await userEvent.keyboard('{Escape}')
  await expect.element(button).toHaveFocus()
  await expect.element(title).toBeVisible()
})

test('in a wide header there is always room for it', async () => {
  await page.viewport(1200, 600)
  render(header(960))
  await expect.element(button).not.toBeInTheDocument()
  await userEvent.click(field)
  await userEvent.keyboard('{Escape}')
  await expect.element(field).toHaveFocus()
  await expect.element(title).toBeVisible()
})
