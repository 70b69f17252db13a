import { expect, test } from 'vitest'
import { cdp, page, userEvent } from 'vitest/browser'
import { render } from '#src/lib/testing/render.tsx'
import type { EditorEvent } from './editor-adapter.ts'
import { createCaretRect, mirrorCaretOffset } from './field-caret-rect.ts'
import { createInputHistory } from './input-history.ts'
import { createTriggerWatcher } from './trigger-watcher.ts'

const field = page.getByRole('textbox')
const style = { font: '16px/20px monospace', padding: 5, border: '2px solid', width: 300 }

function textarea(value = '') {
  render(<textarea defaultValue={value} style={style} rows={2} />)
  return field.element() as HTMLTextAreaElement
}
function watched(value?: string) {
  const element = textarea(value)
  const events: EditorEvent[] = []
  const watcher = createTriggerWatcher(element)
  const stop = watcher.subscribe(event => event.type !== 'selection' && events.push(event))
  return { element, watcher, events, stop }
}

test.each(['the browser', 'a mirror'])('measures with %s where the caret stands in a field', by => {
  const element = textarea('one\ntwo\nthree\nfour')
  if (by === 'a mirror') Object.assign(element, { createValueRange: undefined }) // as in older browsers
  const box = element.getBoundingClientRect()
  const rectAt = createCaretRect(element)
  const at = (offset: number) => {
    const { x = 0, y = 0 } = rectAt(offset) ?? {}
    // Some fonts reach above their line, which would round to -0.
    return { x: Math.round(x - box.x), line: Math.round((y - box.y - 7) / 20) + 0 }
  }
  expect(at(0)).toEqual({ x: 7, line: 0 })
  expect(at(4)).toEqual({ x: 7, line: 1 })
  expect(at(6).x).toBeGreaterThan(15)
  element.scrollTop = 20
  expect(at(8)).toEqual({ x: 7, line: 1 })
  expect(mirrorCaretOffset(element, 8).y).toBeCloseTo(47, -1)
  element.parentElement?.remove()
  expect(rectAt(0)).toBeUndefined()
})

test('tells who changed the text, after the page had its say', async () => {
  const { element, watcher, events, stop } = watched('Hi ')
  element.addEventListener('input', () => {
    if (element.value.endsWith('x')) element.setRangeText('yz', element.value.length - 1, element.value.length, 'end')
  })
  expect(watcher.textBefore(2)).toBeUndefined()
  element.focus()
  element.setSelectionRange(3, 3)
  await userEvent.keyboard('x')
  expect(events.splice(0)).toEqual([{ type: 'input', range: { start: 3, end: 3 }, inserted: 'yz', user: true }])
  expect(watcher.textBefore(2)).toEqual({ text: 'yz', offset: 3 })

  watcher.replace({ start: 3, end: 5 }, { type: 'mention', value: 'u1', label: 'Ada' })
  watcher.replace({ start: 0, end: 3 }, '')
  expect(events).toMatchObject([
    { inserted: 'Ada', range: { start: 3, end: 5 }, user: false },
    { inserted: '', range: { start: 0, end: 3 }, user: false },
  ])
  document.execCommand('undo')
  expect(element.value).toBe('Hi Ada')
  stop()
  await userEvent.keyboard('!')
  expect(events).toHaveLength(3)
})

test('an input method is heard of once it is done', async () => {
  const { element, watcher, events } = watched()
  element.focus()
  await cdp().send('Input.imeSetComposition', { text: 'に', selectionStart: 1, selectionEnd: 1 })
  await cdp().send('Input.imeSetComposition', { text: 'にほ', selectionStart: 2, selectionEnd: 2 })
  expect(watcher.composing).toBe(true)
  await cdp().send('Input.insertText', { text: '日本' })
  expect(events).toEqual([
    { type: 'compositionstart' },
    { type: 'compositionend' },
    { type: 'input', range: { start: 0, end: 0 }, inserted: '日本', user: true },
  ])
})

test('recalls earlier entries and keeps what was made of them', async () => {
  const entries = ['first', 'second']
  const element = textarea()
  const history = createInputHistory({
    entries: () => entries,
    read: () => element.value,
    write: text => {
      element.value = text
    },
    getEntryKey: entry => entry,
  })
  element.addEventListener('keydown', history.keydown)
  const press = async (keys: string) => {
    await userEvent.keyboard(keys)
    return element.value
  }
  element.focus()
  expect(await press('draft{ArrowUp}')).toBe('second')
  expect(await press('!{ArrowUp}')).toBe('first')
  entries.unshift('older')
  expect(await press('{ArrowDown}')).toBe('second!')
  expect(await press('{ArrowDown}')).toBe('draft')
  expect(await press('{ArrowDown}{Shift>}{ArrowUp}{/Shift}')).toBe('draft')

  element.value = `${'word '.repeat(20)}\nlast`
  expect(await press('{ArrowUp}{ArrowUp}')).toContain('last')
  expect(await press('{ArrowUp}{ArrowUp}{ArrowUp}')).toBe('second!')
  element.setAttribute('aria-expanded', 'true')
  expect(await press('{ArrowUp}')).toBe('second!')
})
