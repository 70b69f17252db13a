import type { KeyboardEvent } from 'react'
import { isOfText } from '#design/items/item-keys.ts'
import { createTypeahead, isPrintableKey } from '#kit/behaviours/typeahead.ts'
import { lastPointed } from '#kit/core/input/modality.ts'

const ROW = '[data-channel-row]'
const typeahead = createTypeahead()

/** While a row has the focus, letters lead to the next row that begins with them. */
export function findRowByTyping({ nativeEvent: event, currentTarget }: KeyboardEvent<HTMLElement>): void {
  const focused = event.target instanceof Element ? event.target.closest(ROW) : null
  if (!focused || event.key === ' ' || event.defaultPrevented || !isPrintableKey(event)) return
  if (isOfText(event, lastPointed() !== null)) return // of a message, after a press on a voice channel
  const rows = [...currentTarget.querySelectorAll<HTMLElement>(ROW)]
  const labels = rows.map(row => row.textContent.trim())
  const found = rows[typeahead(event.key, labels, rows.indexOf(focused as HTMLElement))]
  if (!found) return
  event.preventDefault()
  found.focus()
}
