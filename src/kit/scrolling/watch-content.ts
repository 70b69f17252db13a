import { rowHolders } from './reading-anchor.ts'

/** Tells when the size of a scrolling element or what it holds changes, before that is painted. */
export function watchContent(scroller: HTMLElement, onChange: () => void): () => void {
  const sizes = new ResizeObserver(onChange)
  /** Sizes are told only after those inside them; a list that sets its own height would be a frame late. */
  const changes = new MutationObserver(records => {
    for (const { target, addedNodes, removedNodes } of records) {
      if (target !== scroller) continue
      for (const node of removedNodes) if (node instanceof Element) sizes.unobserve(node)
      for (const node of addedNodes) if (node.parentNode === scroller && node instanceof Element) sizes.observe(node)
    }
    watchHolders()
    onChange()
  })
  let holders: readonly Element[] = []
  const watchHolders = () => {
    const next = rowHolders(scroller)
    if (next.length === holders.length && next.every((holder, index) => holder === holders[index])) return
    holders = next
    changes.disconnect()
    for (const holder of holders) changes.observe(holder, { childList: true, attributeFilter: ['style'] })
  }

  sizes.observe(scroller)
  for (const child of scroller.children) sizes.observe(child)
  watchHolders()
  return () => {
    sizes.disconnect()
    changes.disconnect()
  }
}
