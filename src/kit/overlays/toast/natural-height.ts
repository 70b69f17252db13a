/**
 * Tells how high the element would be by its content alone, whenever that may have changed: the page may give it
 * another height to stack it. The result ends that.
 */
export function watchNaturalHeight(element: HTMLElement, onMeasured: (height: number) => void): () => void {
  let isWatching = true
  let frame = frameOf(element)
  const measure = () => {
    if (!isWatching || !element.isConnected) return
    const growing = heightTransitions(element)
    if (growing.length > 0) void Promise.allSettled(growing.map(({ finished }) => finished)).then(measure)
    else {
      const height = naturalHeight(element)
      // What isn't displayed has none.
      if (!Number.isNaN(height)) onMeasured(height)
    }
  }
  const sizes = new ResizeObserver(entries => {
    const isInside = entries.some(({ target }) => target !== element)
    const next = frameOf(element)
    // Its own height changes when the page stacks it.
    if (isInside || next !== frame) measure()
    frame = next
  })
  const observeSizes = () => {
    sizes.disconnect()
    for (const target of [element, ...element.children]) sizes.observe(target)
  }
  const content = new MutationObserver(records => {
    if (records.every(({ type, target }) => type === 'attributes' && target !== element)) return
    if (records.some(({ type, target }) => type === 'childList' && target === element)) observeSizes()
    measure()
  })

  observeSizes()
  content.observe(element, { childList: true, characterData: true, subtree: true, attributeFilter: ['class'] })
  measure()
  return () => {
    isWatching = false
    sizes.disconnect()
    content.disconnect()
  }
}

const heightTransitions = (element: HTMLElement) =>
  element
    .getAnimations()
    .filter(animation => animation instanceof CSSTransition && animation.transitionProperty === 'height')

function naturalHeight(element: HTMLElement): number {
  const { style } = element
  const own = [style.getPropertyValue('height'), style.getPropertyPriority('height')] as const
  style.setProperty('height', 'auto', 'important')
  const computed = getComputedStyle(element)
  const height = parseFloat(computed.height) + (computed.boxSizing === 'border-box' ? 0 : edgesOf(computed))
  style.setProperty('height', ...own)
  // Else the way back to the old height would be a transition.
  computed.getPropertyValue('height')
  return height
}

/** What its natural height follows from, beside its content. */
function frameOf(element: HTMLElement): string {
  const computed = getComputedStyle(element)
  return `${computed.width} ${edgesOf(computed)}`
}

const edgesOf = ({ paddingTop, paddingBottom, borderTopWidth, borderBottomWidth }: CSSStyleDeclaration) =>
  [paddingTop, paddingBottom, borderTopWidth, borderBottomWidth].reduce((sum, width) => sum + parseFloat(width), 0)
