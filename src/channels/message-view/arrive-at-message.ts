import { endArrival, isCovered } from '#src/host/arrival.ts'
import { whenThere } from '#src/lib/page-changes.ts'

const FIELD = '[data-writes-to] :is(textarea, [contenteditable="true"])'

/**
 * Leads somebody to a message that they asked for: it gets the focus as soon as it shows, and a screen reader says the
 * words. Who writes then does so in the field below.
 */
export function arriveAtMessage(id: string, words: string): void {
  const findRow = () => {
    const row = document.getElementById(`message-${id}`)
    return row && !isCovered(row) ? row : undefined
  }
  whenThere(findRow, row => focusRow(row, words))
}

function focusRow(row: HTMLElement, words: string) {
  endArrival()
  const write = ({ key, ctrlKey, metaKey, target }: KeyboardEvent) => {
    const field = row.closest('[data-mw-pane]')?.querySelector<HTMLElement>(FIELD)
    if (target === row && key.length === 1 && key !== ' ' && !ctrlKey && !metaKey) field?.focus()
  }
  const leave = () => {
    for (const name of ['tabindex', 'role', 'aria-label']) row.removeAttribute(name)
    row.removeEventListener('keydown', write)
  }
  row.tabIndex = -1
  row.role = 'group'
  row.ariaLabel = words
  row.addEventListener('keydown', write)
  row.addEventListener('blur', leave, { once: true })
  row.focus({ preventScroll: true })
}
