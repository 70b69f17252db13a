const roots = new WeakSet<Element>()

/** Lets the element count as a field, whatever its `data-slot` says. */
export function registerFieldRoot(root: Element): () => void {
  roots.add(root)
  return () => void roots.delete(root)
}

/** The innermost field that the element stands in or is. */
export function nearestFieldRoot(element: Element): Element | null {
  let node: Element | null = element
  while (node && !roots.has(node) && !node.matches('[data-slot="field"]')) node = node.parentElement
  return node
}
