/** Sets an inline style property; the result puts the old value back, unless somebody changed it since. */
export function setStyleProperty(element: HTMLElement, property: string, value: string): () => void {
  const { style } = element
  const previous = { value: style.getPropertyValue(property), priority: style.getPropertyPriority(property) }
  style.setProperty(property, value)
  const written = style.getPropertyValue(property)
  return () => {
    if (style.getPropertyValue(property) !== written) return
    if (previous.value) style.setProperty(property, previous.value, previous.priority)
    else style.removeProperty(property)
  }
}

const registered = new Set<string>()

/**
 * Custom properties that descendants don't inherit; a change of theirs restyles one element only. The registration
 * restyles all that is on the page by then, so it had better come early.
 */
export function registerCustomProperties(names: readonly string[]) {
  if (typeof CSS === 'undefined' || !('registerProperty' in CSS)) return
  for (const name of names) {
    if (registered.has(name)) continue
    registered.add(name)
    try {
      CSS.registerProperty({ name, syntax: '*', inherits: false })
    } catch {
      // Another copy of the kit, or the page, registered it.
    }
  }
}
