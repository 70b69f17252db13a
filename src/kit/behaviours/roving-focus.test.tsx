import { expect, test } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { bindParts } from '#kit/core/react/bind-parts.ts'
import { defineComponent } from '#kit/core/declaring/define-component.ts'
import { render } from '#src/lib/testing/render.tsx'
import { createRovingFocus, rovingStopOf } from './roving-focus.ts'
import { caretConsumesKey } from './roving-keys.ts'

const bar = defineComponent({
  name: 'bar',
  options: { remember: 'boolean', loop: 'boolean', active: 'string', horizontal: 'boolean' },
  state: () => ({ stop: null as string | null, active: '', moves: '' }),
  sync: options => ({ active: options.active ?? '' }),
  api: context => {
    const roving = createRovingFocus(context, {
      key: 'stop',
      get remember() {
        return context.options().remember
      },
      get loop() {
        return context.options().loop
      },
      get orientation() {
        return context.options().horizontal ? 'horizontal' : 'vertical'
      },
      disabled: part => part.props.disabled === true,
      preferred: part => part.key === context.store.get().active,
    })
    return { roving }
  },
  slots: define => ({
    root: define({ attrs: state => ({ 'data-moves': state.moves }) }),
    item: define({
      props: { value: 'key', disabled: 'boolean' },
      attrs: (state, view) => ({ tabindex: view.api.roving.tabIndex(state, view) }),
      bind: (element, part) => part.api.roving.bind(element, part),
      on: {
        keydown: (event, { api, el, store }) => {
          const move = el && api.roving.keydown(event, el)
          if (move) store.set({ moves: `${store.get().moves}${move.from}${move.key} ` })
        },
      },
    }),
  }),
})
const Bar = bindParts(bar, { root: 'div', item: 'button' })

type Props = React.ComponentProps<typeof Bar.Root> & { items: string }
/** A bar of buttons named by letters; those in lower case are disabled. */
const Letters = ({ items, ...props }: Props) => (
  <Bar.Root aria-label="Letters" {...props}>
    {Array.from(items, letter => (
      <Bar.Item key={letter} value={letter} disabled={letter !== letter.toUpperCase()}>
        {letter}
      </Bar.Item>
    ))}
  </Bar.Root>
)

const stops = () =>
  [...document.querySelectorAll('[data-slot=bar-item][tabindex="0"]')].map(el => el.textContent).join()
const focused = () => document.activeElement?.textContent
const moves = () => page.getByLabelText('Letters').element().getAttribute('data-moves')?.trim()

test('the group is one tab stop that follows the focus', async () => {
  render(
    <>
      <Letters items="aBcD" />
      <button>after</button>
    </>,
  )
  expect(stops()).toBe('B')
  await userEvent.tab()
  await userEvent.keyboard('{ArrowDown}')
  expect(focused()).toBe('c')
  await userEvent.keyboard('{End}{ArrowDown}{Alt>}{Home}{/Alt}{Control>}{Home}{/Control}{ArrowLeft}')
  expect(focused()).toBe('D')
  expect(moves()).toBe('Bc cD DD')
  await userEvent.tab()
  expect(focused()).toBe('after')
  await userEvent.tab({ shift: true })
  expect(focused()).toBe('D')
})

test('in right-to-left text the horizontal arrows swap, and a loop goes round', async () => {
  render(<Letters items="ABC" horizontal loop dir="rtl" />)
  await userEvent.click(page.getByText('A'))
  await userEvent.keyboard('{ArrowLeft}{ArrowDown}')
  expect(focused()).toBe('B')
  await userEvent.keyboard('{ArrowRight}{ArrowRight}')
  expect(focused()).toBe('C')
})

test('without memory the stop goes back to the preferred item when the focus leaves', async () => {
  render(<Letters items="ABC" active="B" remember={false} />)
  await expect.poll(stops).toBe('B')
  await userEvent.click(page.getByText('C'))
  await expect.poll(stops).toBe('C')
  await userEvent.click(document.body)
  await expect.poll(stops).toBe('B')
})

test('the focus outlives the item that has it', async () => {
  const { rerender } = render(<Letters key="one" items="ABC" />)
  await userEvent.click(page.getByText('B'))
  rerender(<Letters key="one" items="AC" />)
  await expect.poll(stops).toBe('A')

  const again = (value: string, key: string) => (
    <Bar.Root>
      <Bar.Item value="A">A</Bar.Item>
      <Bar.Item key={key} value={value}>
        {value}
      </Bar.Item>
    </Bar.Root>
  )
  rerender(again('B', '1'))
  await userEvent.click(page.getByText('B'))
  rerender(again('B', '2'))
  await expect.poll(focused).toBe('B')
  expect(stops()).toBe('B')
  rerender(again('C', '2'))
  await expect.poll(stops).toBe('C')
  expect(focused()).toBe('C')
  expect(rovingStopOf(page.getByText('A').element())).toBe(document.activeElement)
})

test.each([
  { key: 'Home', at: [0, 0], uses: true },
  { key: 'ArrowLeft', at: [0, 0], uses: false },
  { key: 'ArrowLeft', at: [1, 1], uses: true },
  { key: 'ArrowRight', at: [3, 3], uses: false },
  { key: 'ArrowRight', at: [1, 3], uses: true },
  { key: 'ArrowRight', at: [0, 0], dir: 'rtl', uses: false },
  { key: 'ArrowUp', at: [1, 1], uses: false },
])('a field with the caret at $at uses $key: $uses', ({ key, at: [start = 0, end = 0], dir = 'ltr', uses }) => {
  const field = document.body.appendChild(document.createElement('input'))
  field.dir = dir
  field.value = 'abc'
  field.setSelectionRange(start, end)
  expect(caretConsumesKey(key, field)).toBe(uses)
  field.remove()
  expect(caretConsumesKey('ArrowUp', document.createElement('textarea'))).toBe(true)
})
