import '#design/sheets.css'
import { expect, test } from 'vitest'
import { page } from 'vitest/browser'
import { render } from '#src/lib/testing/render.tsx'
import { checkExamples } from '../testing/check-examples.tsx'
import * as itemExamples from './item.examples.tsx'
import { MwItemChildren, MwItemGroup } from './item-list.tsx'
import { Item, MwItemActions, MwItemContent, MwItemMedia, MwItemTitle } from './item.tsx'

test('everybody can use them in each of their states', () => checkExamples(itemExamples))

const Row = ({ name }: { readonly name: string }) => (
  <Item>
    <MwItemMedia variant="icon">·</MwItemMedia>
    <MwItemContent>
      <MwItemTitle>{name}</MwItemTitle>
    </MwItemContent>
  </Item>
)

test.each(['ltr', 'rtl'])('children begin where the text of their parent does: %s', dir => {
  const { host } = render(
    <MwItemGroup dir={dir}>
      <Row name="Parent" />
      <MwItemChildren>
        <Row name="Child" />
      </MwItemChildren>
    </MwItemGroup>,
  )
  const start = dir === 'ltr' ? 'left' : 'right'
  const boxes = (slot: string) =>
    Array.from(host.querySelectorAll(`[data-slot=item-${slot}]`), element => element.getBoundingClientRect())
  const [parentMedia, childMedia] = boxes('media')
  const [parentContent] = boxes('content')
  expect(childMedia?.[start]).toBeCloseTo(parentContent?.[start] ?? 0, 1)
  const line = host.querySelector('[data-slot=item-children] > [aria-hidden]')?.getBoundingClientRect()
  expect(line?.[start]).toBeCloseTo((parentMedia?.left ?? 0) + (parentMedia?.width ?? 0) / 2, 1)
  expect(page.getByRole('list', { name: 'Parent' }).element().textContent).toContain('Child')
})

test('children of something without picture or text are indented a little', () => {
  const { host } = render(
    <>
      <p>Parent</p>
      <MwItemChildren>Child</MwItemChildren>
    </>,
  )
  const children = host.querySelector('[data-slot=item-children]')
  expect(children && getComputedStyle(children).paddingInlineStart).toBe('16px')
})

test('a row that can be pressed keeps its own role in a list', () => {
  const press = { interactive: true, render: <button /> }
  render(
    <>
      <Item {...press}>Alone</Item>
      <MwItemGroup>
        <Item {...press}>Pressable</Item>
        <Item>Plain</Item>
      </MwItemGroup>
    </>,
  )
  const rows = page.getByRole('listitem').elements()
  expect(rows.map(({ textContent, localName }) => `${textContent} ${localName}`)).toEqual([
    'Pressable div',
    'Plain div',
  ])
  expect(page.getByRole('button').elements()).toHaveLength(2)
})

test.each([
  { width: '26rem', isBelow: true },
  { width: '28rem', isBelow: false },
])('in a row of $width, stacked actions are below the text: $isBelow', ({ width, isBelow }) => {
  const { host } = render(
    <div style={{ width }}>
      <Item>
        <MwItemMedia variant="icon">·</MwItemMedia>
        <MwItemContent>Text</MwItemContent>
        <MwItemActions stack>
          <button>Merge</button>
        </MwItemActions>
      </Item>
    </div>,
  )
  const text = host.querySelector('[data-slot=item-content]')?.getBoundingClientRect()
  const button = page.getByRole('button').element().getBoundingClientRect()
  expect(button.top >= (text?.bottom ?? 0)).toBe(isBelow)
  if (isBelow) expect(button.left).toBeCloseTo(text?.left ?? 0, 0)
})
