import { expect, test } from 'vitest'
import { keyOfValue } from '#kit/core/state/key-of-value.ts'
import { markNotAwaited } from '#kit/core/state/run-action.ts'
import type { EditorAdapter, EditorEvent } from '../editor-adapter.ts'
import { createTriggerChooser } from './trigger-chooser.ts'
import { createTriggerLevels } from './trigger-levels.ts'
import type { SelectTrigger, TriggerItem, TriggerRule } from './trigger-rule.ts'

const gif: TriggerItem = {
  value: 'gif',
  label: 'gif',
  after: 'submit',
  arguments: [
    { name: 'search', required: true },
    { name: 'size', items: ['small', 'big', { value: 'huge', label: 'huge', disabled: true }] },
    { name: 'more' },
  ],
}
const rules: TriggerRule[] = [
  { char: '@', items: ['Ada', { value: 'u2', label: 'Eve', after: 'continue' }] },
  { char: '/', items: [gif, { value: 'send', label: 'send', after: 'submit' }] },
]

/** A menu without a page, over a text of its own. */
function open(onSelect?: SelectTrigger) {
  let text = ''
  let caret = 0
  let highlighted: string | null = null
  const log: string[] = []
  const listeners = new Set<(event: EditorEvent) => void>()
  const edit = (start: number, end: number, inserted: string, user: boolean) => {
    text = text.slice(0, start) + inserted + text.slice(end)
    caret = start + inserted.length
    for (const type of ['input', 'selection'] as const) {
      const event = type === 'input' ? { type, range: { start, end }, inserted, user } : { type }
      listeners.forEach(listener => listener(event))
    }
  }
  const editor: EditorAdapter = {
    element: undefined,
    textBefore: count => ({ text: text.slice(Math.max(0, caret - count), caret), offset: Math.max(0, caret - count) }),
    selection: () => ({ start: caret, end: caret }),
    rectAt: () => undefined,
    replace: ({ start, end }, content) => {
      if (content !== 'No') edit(start, end, typeof content === 'string' ? content : '', false)
      return content !== 'No'
    },
    subscribe: listener => {
      listeners.add(listener)
      return () => listeners.delete(listener)
    },
    composing: false,
    submit: () => log.push(`submit ${text}`),
  }
  const levels = createTriggerLevels({
    editor: () => editor,
    rules: () => rules,
    isWriting: () => chooser.isWriting(),
    apply: (level, { query }) =>
      log.push(`${level.item?.arguments?.[level.starts.length - 1]?.name ?? 'item'} "${query}"`),
    close: reason => log.push(reason),
  })
  const chooser = createTriggerChooser({
    levels,
    editor: () => editor,
    options: () => ({ triggers: rules, onSelect }),
    items: () => {
      const { item, starts = [], rule = 0 } = levels.current() ?? {}
      const items = item ? item.arguments?.[starts.length - 1]?.items : rules[rule]?.items
      return typeof items === 'function' ? undefined : items
    },
    find: () => undefined,
    highlighted: () => highlighted,
    itemProps: () => ({}),
    toKey: keyOfValue,
    waiting: () => log.push('waits'),
  })
  editor.subscribe(levels.onEditorChange)
  return {
    levels,
    chooser,
    type: (letters: string) => letters.split('').forEach(letter => edit(caret, caret, letter, true)),
    backspace: () => edit(caret - 1, caret, '', true),
    move: (offset: number) => {
      caret = offset
      listeners.forEach(listener => listener({ type: 'selection' }))
    },
    highlight: (key: string | null) => {
      highlighted = key
    },
    text: () => text,
    log: () => log.splice(0),
  }
}

test('a dismissed trigger stays closed until it is typed again or asked for', () => {
  const menu = open()
  menu.type('@a')
  expect(menu.log()).toEqual(['item ""', 'item "a"'])
  menu.levels.end('escape-key', undefined, { dismiss: true })
  menu.type('d')
  menu.move(0)
  menu.type('So ')
  menu.move(6)
  menu.type('a')
  expect(menu.log()).toEqual(['escape-key'])
  expect(menu.levels.reopen('shortcut')).toBe(true)
  menu.move(2)
  expect(menu.log()).toEqual(['item "ada"', 'caret-move'])

  menu.move(7)
  menu.levels.reopen('shortcut')
  menu.levels.end('escape-key', undefined, { dismiss: true })
  for (let letter = 0; letter < 4; letter++) menu.backspace()
  menu.log()
  menu.type('@')
  expect(menu.log()).toEqual(['item ""'])
})

test('the arguments of a command are asked for one after the other', () => {
  const menu = open()
  menu.type('/gi')
  menu.chooser.choose('gif')
  expect(menu.text()).toBe('/gif ')
  menu.chooser.accept()
  menu.type('cat')
  menu.log()
  menu.chooser.accept(undefined, { tab: true })
  menu.highlight('small')
  menu.chooser.accept(undefined, { tab: true })
  expect(menu.text()).toBe('/gif cat small ')
  expect(menu.log()).toEqual(['size ""', 'more ""'])

  menu.backspace()
  expect([menu.levels.current()?.values, menu.log()]).toEqual([{ search: 'cat' }, ['size "small"']])
  menu.chooser.choose('huge')
  expect(menu.log()).toEqual([])
  menu.chooser.choose('big')
  expect([menu.text(), menu.log()]).toEqual(['/gif cat big ', ['item-press', 'submit /gif cat big ']])
})

test('one person after the other is chosen without a trigger', () => {
  const menu = open()
  menu.type('@')
  menu.chooser.choose('u2')
  menu.type('a')
  menu.log()
  menu.chooser.choose('Ada')
  expect([menu.text(), menu.log()]).toEqual(['@Eve Ada ', ['item-press']])
})

test.each<{ name: string; select: SelectTrigger; text: string; submits: boolean }>([
  { name: 'is called off', select: (_, { preventDefault }) => preventDefault(), text: '/se', submits: false },
  { name: 'is cancelled', select: (_, { cancel }) => cancel(), text: '/se', submits: false },
  {
    name: 'opens a popup',
    select: () => markNotAwaited(Promise.resolve()),
    text: '/send ',
    submits: true,
  },
  { name: 'writes what the page refuses', select: (_, { insert }) => insert('No'), text: '/se', submits: false },
  { name: 'writes something else', select: (_, { insert }) => insert('Sent!'), text: 'Sent!', submits: true },
])('a choice that $name', ({ select, text, submits }) => {
  const menu = open(select)
  menu.type('/se')
  menu.log()
  menu.chooser.choose('send')
  expect(menu.text()).toBe(text)
  expect(menu.log()).toEqual(submits ? ['item-press', `submit ${text}`] : ['item-press'])
})
