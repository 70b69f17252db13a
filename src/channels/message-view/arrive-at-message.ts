import { endArrival, isCovered } from '#src/host/arrival.ts'
import { whenThere } from '#src/lib/page-changes.ts'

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
  const leave = () => {
    for (const name of ['tabindex', 'role', 'aria-label']) row.removeAttribute(name)
  }
  row.tabIndex = -1
  row.role = 'group'
  row.ariaLabel = words
  row.addEventListener('blur', leave, { once: true })
  row.focus({ preventScroll: true })
}
