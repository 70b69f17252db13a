import type { CaretRect } from './editor-adapter.ts'
import type { TextField } from './text-control.ts'

/** What decides where the field's text stands. */
export const mirrorStyleProperties = [
  'direction',
  'box-sizing',
  'border-top-width',
  'border-right-width',
  'border-bottom-width',
  'border-left-width',
  'padding-top',
  'padding-right',
  'padding-bottom',
  'padding-left',
  'font-style',
  'font-variant',
  'font-weight',
  'font-stretch',
  'font-size',
  'font-size-adjust',
  'line-height',
  'font-family',
  'font-feature-settings',
  'text-align',
  'text-transform',
  'text-indent',
  'letter-spacing',
  'word-spacing',
  'tab-size',
  'word-break',
  'overflow-wrap',
] as const

type Measurement = { readonly x: number; readonly y: number; readonly height: number }

/** Finds the caret's place in a native field, of which browsers don't tell. */
export function createCaretRect(field: TextField): (offset: number) => CaretRect | undefined {
  let known:
    | { readonly value: string; readonly offset: number; readonly width: number; readonly at: Measurement }
    | undefined
  return offset => {
    if (!field.isConnected) return undefined
    const native = valueRangeRect(field, offset)
    if (native) return native
    const { value, clientWidth: width } = field
    if (known?.value !== value || known.offset !== offset || known.width !== width) {
      known = { value, offset, width, at: mirrorCaretOffset(field, offset) }
    }
    const { left, top } = field.getBoundingClientRect()
    const { x, y, height } = known.at
    // The measurement begins inside of the border.
    const innerLeft = left + field.clientLeft
    const innerTop = top + field.clientTop
    return { x: innerLeft + x - field.scrollLeft, y: innerTop + y - field.scrollTop, width: 0, height }
  }
}

/** Lays the field's text out in an element of its own and measures there. */
export function mirrorCaretOffset(field: TextField, offset: number): Measurement {
  const { ownerDocument: document, value } = field
  const style = getComputedStyle(field)
  const mirror = document.createElement('div')
  for (const name of mirrorStyleProperties) mirror.style.setProperty(name, style.getPropertyValue(name))
  Object.assign(mirror.style, {
    position: 'absolute',
    visibility: 'hidden',
    top: '0',
    left: '-9999px',
    overflow: 'hidden',
    boxSizing: 'content-box',
    borderStyle: 'solid',
    whiteSpace: field instanceof HTMLTextAreaElement ? 'pre-wrap' : 'pre',
    width: `${field.clientWidth - parseFloat(style.paddingLeft) - parseFloat(style.paddingRight)}px`,
  })
  const caret = document.createElement('span')
  caret.textContent = '\u200B'
  mirror.append(value.slice(0, offset), caret, value.slice(offset))
  document.body.append(mirror)
  const { offsetLeft: x, offsetTop: y, offsetHeight: height } = caret
  mirror.remove()
  return { x, y, height }
}

/** Young browsers can make a range over a field's value. */
type Ranging = { readonly createValueRange: (start: number, end: number) => Pick<Range, 'getBoundingClientRect'> }
const isRanging = (field: object): field is Ranging => 'createValueRange' in field

export function valueRangeRect(field: TextField, offset: number): CaretRect | undefined {
  if (!isRanging(field)) return undefined
  try {
    const { x, y, height } = field.createValueRange(offset, offset).getBoundingClientRect()
    return x || y || height ? { x, y, width: 0, height } : undefined
  } catch {
    return undefined // The mirror knows as well.
  }
}
