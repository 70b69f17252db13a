export type ConnectionTrace = ReturnType<typeof createConnectionTrace>

/** What is drawn of a connection says with these which resources it joins. */
export const traceAttributes = (from: string, to: string) => ({ 'data-from': from, 'data-to': to })

/**
 * Brings out the connections of the resource under the pointer, else of the one with the focus. It marks the elements
 * itself: drawing hundreds of connections again would hold up the pointer.
 */
export function createConnectionTrace() {
  const elements = new Set<Element>()
  let hovered: string | undefined
  let focused: string | undefined

  function mark(element: Element) {
    const traced = hovered ?? focused
    const isTraced = element.getAttribute('data-from') === traced || element.getAttribute('data-to') === traced
    element.classList.toggle('infra-edge-traced', traced !== undefined && isTraced)
    element.classList.toggle('infra-edge-muted', traced !== undefined && !isTraced)
    if (traced === undefined) element.removeAttribute('data-traced')
    else element.setAttribute('data-traced', String(isTraced))
  }
  const markAll = () => elements.forEach(mark)

  return {
    hover(id: string | undefined) {
      if (id === hovered) return
      hovered = id
      markAll()
    },
    focus(id: string | undefined) {
      if (id === focused) return
      focused = id
      if (hovered === undefined) markAll()
    },
    /** A resource that is gone has nothing to trace. */
    keepOnly(ids: ReadonlySet<string>) {
      if (hovered !== undefined && !ids.has(hovered)) this.hover(undefined)
      if (focused !== undefined && !ids.has(focused)) this.focus(undefined)
    },
    /** Marks an element with `traceAttributes` from now on. */
    follow(element: Element | null) {
      if (!element) return undefined
      elements.add(element)
      mark(element)
      return () => void elements.delete(element)
    },
  }
}
