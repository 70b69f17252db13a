/** How long a row stays safe from a press that was meant for what stood there before. */
const REST_MS = 700

/**
 * Keeps a press in a list to the row that it was meant for. A row with a button under way takes no other press, nor does
 * it for a moment afterwards; when a pressed row goes, those that move up take none for as long. Answers the function that ends
 * it.
 */
export function guardRowPresses(list: HTMLElement | null): (() => void) | undefined {
  if (!list) return undefined
  const pressed = new WeakSet<Node>()
  const restedAt = new WeakMap<Element, number>()
  const rest = (row: Element | null) => row && restedAt.set(row, performance.now())
  const rowOf = (node: Node) => [...list.children].find(row => row.contains(node))

  const rows = new MutationObserver(changes => {
    for (const { removedNodes, nextSibling } of changes) {
      if (![...removedNodes].some(row => pressed.has(row))) continue
      for (let row = nextSibling; row; row = row.nextSibling) if (row instanceof Element) rest(row)
    }
  })
  const pending = new MutationObserver(changes => {
    for (const { target } of changes) rest(rowOf(target) ?? null)
  })

  const onClick = (event: MouseEvent) => {
    const row = event.target instanceof Node && rowOf(event.target)
    if (!row) return
    // A busy page hears of a press late.
    const isResting = event.timeStamp - (restedAt.get(row) ?? -Infinity) < REST_MS
    if (isResting || row.querySelector('[data-pending]')) {
      event.preventDefault()
      event.stopPropagation()
      return
    }
    pressed.add(row)
    rows.observe(list, { childList: true })
    pending.observe(row, { subtree: true, attributeFilter: ['data-pending'] })
  }

  list.addEventListener('click', onClick, true)
  return () => {
    list.removeEventListener('click', onClick, true)
    rows.disconnect()
    pending.disconnect()
  }
}
