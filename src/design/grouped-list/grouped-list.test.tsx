import '#design/sheets.css'
import { expect, test } from 'vitest'
import { page } from 'vitest/browser'
import { render } from '#src/lib/testing/render.tsx'
import { checkExamples } from '../testing/check-examples.tsx'
import * as groupedListExamples from './grouped-list.examples.tsx'
import { GroupedList, MwGroupedListCell, MwGroupedListRow } from './grouped-list.tsx'

test('everybody can use it in each of its states', () => checkExamples(groupedListExamples))

test('a narrow list takes the room of the cells that can give it up', async () => {
  const List = ({ width }: { readonly width: number }) => (
    <div style={{ width }}>
      <GroupedList columns={2} aria-label="Files">
        <MwGroupedListRow>
          Releases
          <MwGroupedListCell hideWhenNarrow width="6rem">
            3 words
          </MwGroupedListCell>
          <MwGroupedListCell width="6rem">today</MwGroupedListCell>
        </MwGroupedListRow>
      </GroupedList>
    </div>
  )
  const list = page.getByRole('group', { name: 'Files' })
  const widths = () => ['3 words', 'today'].map(text => page.getByText(text).element().clientWidth)
  const { rerender } = render(<List width={641} />)
  await expect.element(list).not.toHaveAttribute('data-narrow')
  expect(widths()).toEqual([96, 96])
  rerender(<List width={640} />)
  await expect.element(list).toHaveAttribute('data-narrow')
  expect(widths()).toEqual([0, 96])
})
