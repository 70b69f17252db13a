import { afterEach, expect, test } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { bindParts } from '#kit/core/react/bind-parts.ts'
import { defineComponent } from '#kit/core/declaring/define-component.ts'
import { partSelects } from '#kit/core/state/selections.ts'
import { createStore } from '#kit/core/state/store.ts'
import { render } from '#src/lib/testing/render.tsx'
import { entryValue, highlightIfSelectable } from './list-choices.ts'
import type { ListData } from './list-data.ts'
import type { ItemMeta } from './list-entry.ts'
import { listKeydown } from './list-keys.ts'
import { emptyListing } from './list-listing.ts'
import { createFilteredList } from './list-navigation.ts'
import type { ListOptions } from './list-options.ts'

const host = document.body.appendChild(document.createElement('ul'))
host.tabIndex = -1
afterEach(() => {
  host.replaceChildren()
  host.removeAttribute('style')
})
const endOfTurn = () => new Promise(resolve => setTimeout(resolve))

type Own = { -readonly [Key in keyof ListOptions]?: ListOptions[Key] }

/** A list whose options can be changed, and whose parts are added by hand. */
function setup(own: Own = {}) {
  const store = createStore<{ highlighted: string | null }>({ highlighted: null })
  const seen: (string | null)[] = []
  const options: Own & ListOptions = {
    store,
    focus: 'real',
    active: true,
    skipDisabled: true,
    container: host,
    filter: 'contains',
    onHighlight: key => seen.push(key),
    ...own,
  }
  const list = createFilteredList(options)
  const add = (key: string, meta: ItemMeta = {}, html = key) => {
    const element = host.appendChild(document.createElement('li'))
    element.innerHTML = html
    element.tabIndex = -1
    const unregister = list.register(key, element, () => ({ value: key, ...meta }))
    const remove = () => {
      element.remove()
      unregister()
    }
    return { element, remove }
  }
  const keys = () => list.entries().map(({ key }) => key)
  return { list, store, options, seen, add, keys }
}

test('the focus follows the highlight, and outlives items that leave, move and come back', async () => {
  const { list, store, seen, add } = setup({ loop: true })
  const apple = add('Apple')
  add('Banana', { disabled: true })
  const cherry = add('Cherry')
  list.highlight('Apple')
  list.move(1)
  expect(document.activeElement).toBe(cherry.element)
  list.move(1)
  expect(document.activeElement).toBe(apple.element)

  host.append(apple.element)
  await expect.poll(() => document.activeElement).toBe(apple.element)

  apple.remove()
  const again = add('Apple')
  await endOfTurn()
  expect(document.activeElement).toBe(again.element)

  again.remove()
  await endOfTurn()
  expect(store.get().highlighted).toBe(null)
  expect(document.activeElement).toBe(host)
  expect(seen).toEqual(['Apple', 'Cherry', 'Apple', null])
})

test('the keys still reach the list when the focused item is only scrolled away', async () => {
  const { list, store, add } = setup({ items: ['Apple', 'Banana'] })
  const apple = add('Apple')
  list.highlight('Apple')
  apple.remove()
  await endOfTurn()
  expect([document.activeElement, store.get().highlighted]).toEqual([host, 'Apple'])
  const again = add('Apple')
  await endOfTurn()
  expect(document.activeElement).toBe(again.element)
})

test('brings together data and parts under a query', async () => {
  const items: ListData = [
    { type: 'group', items: ['Apple', { value: 2, label: 'Plum', keywords: ['purple'] }] },
    { type: 'separator' },
    { type: 'group', items: ['Pear', { value: 4, label: 'Peach', disabled: true }] },
  ]
  const { list, options, add, keys } = setup({ items, emptyItems: ['Recent'] })
  expect(keys()).toEqual(['Recent'])
  expect(list.dataItems().map(({ key, group }) => [key, group])).toEqual([
    ['Apple', 'group-0'],
    ['2', 'group-0'],
    ['Pear', 'group-2'],
    ['4', 'group-2'],
  ])
  options.query = 'p'
  expect(keys()).toEqual(['Apple', '2', 'Pear', '4'])
  expect(list.entries()).toBe(list.entries())
  add('create', { pinned: true, label: 'Create “p”' })
  add('Pear', { disabled: true })
  options.query = 'purp'
  expect(keys()).toEqual(['2', 'create'])
  expect([list.count(), list.selectable(), list.search('c', null)]).toEqual([1, ['2'], undefined])
  options.query = 'pe'
  expect(keys()).toEqual(['create', 'Pear', '4'])
  expect(list.firstEnabled()).toBe(undefined)
  expect(highlightIfSelectable(list, 'Pear', null)).toBe(false)
  expect(highlightIfSelectable(list, '2', null)).toBe(true)
  expect([entryValue(list, '2'), entryValue(list, 'create'), entryValue(list, 'x')]).toEqual([2, null, null])
})

test('rendered items are found by what they show, and stay known when they are gone', async () => {
  const { list, options, add, keys } = setup({ blocked: ({ key }) => key === 'b' })
  const apple = add('a', {}, 'Green <i hidden>x</i>apple')
  add('b', {}, 'Green tea')
  add('c', { label: 'Coffee', keywords: ['green'] }, 'x')
  expect(list.search('g', null)?.key).toBe('a')
  options.query = 'GREEN'
  expect(keys()).toEqual(['a', 'b', 'c'])
  options.query = 'apple'
  expect(keys()).toEqual(['a'])
  await endOfTurn()
  apple.remove()
  expect([list.labelOf('a'), list.valueOf('a'), list.labelOf('x')]).toEqual(['Green apple', 'a', undefined])
})

test('a listing changes only the codes of items that the query shows or hides', () => {
  const { list, options, add } = setup()
  for (const label of ['Apple', 'Banana', 'constructor']) add(label)
  add('Avocado', { index: 3 })
  const codes = (selected: readonly string[] = []) =>
    list.listing(key => (selected.includes(key) ? 's' : ''), selected, emptyListing)
  expect({ ...codes(['Apple']) }).toEqual({ Apple: 's', Avocado: '4' })
  options.query = 'a'
  expect({ ...codes(['Apple']) }).toEqual({ Apple: 's', Avocado: '3', constructor: '-' })
  expect(list.matches('Banana', { value: 'Banana' })).toBe(true)
  options.query = 'o'
  expect(list.matches('Banana', { value: 'Banana' })).toBe(false)
  options.query = 'b'
  expect({ ...codes() }).toEqual({ Apple: '-', Avocado: '-1', Banana: '', constructor: '-' })
})

test('a listing knows the codes of data before it is rendered, so that their end shows', () => {
  const { list, options } = setup({ items: ['Apple', 'Apricot', 'Banana'], query: 'ap' })
  const codes = (selected: string) => list.listing(key => (selected === key ? 's' : ''), undefined, emptyListing)
  expect({ ...codes('Apricot') }).toEqual({ Apricot: 's' })
  expect({ ...codes('Banana') }).toEqual({})
  options.query = ''
  expect({ ...codes('Banana') }).toEqual({ Banana: 's' })
})

test('keeps the highlighted item in view, also one that is rendered late', async () => {
  const { list, add } = setup({ focus: 'virtual' })
  host.style.cssText =
    'height: 100px; overflow: auto; margin: 0; padding: 0; border: 3px solid; scroll-padding-top: 8px'
  const block = '<div style="height: 40px"></div>'
  const keys = Array.from({ length: 10 }, (_, index) => String(index))
  for (const key of keys) add(key, {}, block)
  list.highlight('9')
  expect(host.scrollTop).toBe(300)
  list.highlight('5')
  expect(host.scrollTop).toBe(192)
  list.highlight('late')
  add('late', {}, block)
  await endOfTurn()
  expect(host.scrollTop).toBe(340)
})

test('keys in a list that belongs to a text field', async () => {
  const { list, store, add } = setup()
  add('Home')
  const link = document.createElement('a')
  link.href = '#followed'
  link.textContent = 'Docs'
  host.append(link)
  list.register('link', link, () => ({}))
  const events: string[] = []
  const onKeyDown = (event: KeyboardEvent) =>
    listKeydown(event, {
      listbox: list,
      highlighted: store.get().highlighted,
      choose: key => events.push(`choose ${key}`),
      focusInput: () => events.push('type'),
    })
  host.addEventListener('keydown', onKeyDown)
  host.focus()
  await userEvent.keyboard('{End}{Enter} {Home}{Enter}x')
  host.removeEventListener('keydown', onKeyDown)
  expect(events).toEqual(['choose link', 'choose Home', 'type'])
  expect(location.hash).toBe('#followed')
  await expect.element(page.getByText('Home')).toHaveFocus()
})

test('moving the highlight through a thousand items renders only the two concerned', async () => {
  const listbox = defineComponent({
    name: 'listbox',
    state: () => ({ highlighted: null as string | null }),
    api: ({ store }) => ({ list: createFilteredList({ store, focus: 'virtual', active: true }) }),
    slots: define => ({
      root: define({ on: { keydown: (event, { api }) => api.list.move(1, event) } }),
      item: define({
        props: { value: 'key' },
        selects: partSelects({ highlighted: view => [view.key] }),
        attrs: (state, { key }) => ({ 'data-highlighted': state.highlighted === key ? '' : null }),
        bind: (element, part) => part.api.list.register(part.key, element, () => part.props),
      }),
    }),
  })
  const List = bindParts(listbox, { root: 'div', item: 'div' })
  let renders = 0
  const countRender = () => {
    renders++
    return ''
  }
  render(
    <List.Root tabIndex={0}>
      {Array.from({ length: 1000 }, (_, index) => (
        <List.Item key={index} value={String(index)} className={countRender}>
          {index}
        </List.Item>
      ))}
    </List.Root>,
  )
  const item = (text: string) => page.getByText(text, { exact: true })
  await userEvent.tab()
  await userEvent.keyboard('x')
  await expect.element(item('0')).toHaveAttribute('data-highlighted')
  renders = 0
  await userEvent.keyboard('x')
  await expect.element(item('1')).toHaveAttribute('data-highlighted')
  // The page's strict mode renders each twice.
  expect(renders).toBe(4)
})
