import { queueFlush } from '#kit/core/state/flush-queue.ts'
import { type ItemRect, itemRectWithin } from './item-geometry.ts'

type HoverOptions = {
  readonly list: () => HTMLElement | undefined
  readonly itemOf: (target: Element) => HTMLElement | null
  readonly enabled: () => boolean
  readonly onChange: () => void
}

/** Knows which enabled item of a list is under the pointer. */
export function createHoverTracker({ list, itemOf, enabled, onChange }: HoverOptions) {
  let attached: HTMLElement | undefined
  let item: HTMLElement | null = null
  const set = (next: HTMLElement | null) => {
    if (next === item) return
    item = next
    onChange()
  }
  const enter = ({ pointerType, target }: PointerEvent) => {
    if (pointerType === 'touch' || !enabled() || !(target instanceof Element)) return
    const over = itemOf(target)
    if (over && !over.matches('[disabled], [aria-disabled="true"]')) set(over)
  }
  const leave = () => set(null)
  const stop = () => {
    attached?.removeEventListener('pointerover', enter)
    attached?.removeEventListener('pointerleave', leave)
    attached = undefined
    item = null
  }
  return {
    hovered: () => (item && enabled() && list()?.contains(item) ? item : undefined),
    /** Follows the list that is there now. */
    listen: () => {
      const current = list()
      if (current === attached) return
      stop()
      attached = current
      current?.addEventListener('pointerover', enter)
      current?.addEventListener('pointerleave', leave)
    },
    stop,
  }
}

type IndicatorOptions = {
  /** Whether the indicator goes to the item under the pointer. */
  readonly followHover: () => boolean
  readonly list: () => HTMLElement | undefined
  readonly active: () => HTMLElement | undefined
  readonly itemSelector: string
  /** Tells when another item is active, or the items have changed. */
  readonly subscribe: (listener: () => void) => () => void
  /** Gets nothing while there is no item to stand at. */
  readonly write: (rect: ItemRect | undefined) => void
}

/** Keeps an indicator at the active item of a list. */
export function trackIndicator(options: IndicatorOptions): () => void {
  const { followHover, list, active, itemSelector, subscribe, write } = options
  let observed: ReadonlySet<Element> = new Set()
  let hasStopped = false

  const measure = () => {
    const element = list()
    if (hasStopped || !element?.checkVisibility()) return
    const item = hover.hovered() ?? active()
    write(item && itemRectWithin(item, element))
  }
  const hover = createHoverTracker({
    list,
    itemOf: target => target.closest<HTMLElement>(itemSelector),
    enabled: followHover,
    onChange: measure,
  })
  const sizes = new ResizeObserver(measure)
  const directions = new MutationObserver(measure)
  const observeItems = () => {
    const element = list()
    const next = new Set(element ? [element, ...element.querySelectorAll(itemSelector)] : [])
    for (const gone of observed.difference(next)) sizes.unobserve(gone)
    for (const added of next.difference(observed)) sizes.observe(added)
    observed = next
  }
  const refresh = () => {
    if (hasStopped) return
    hover.listen()
    observeItems()
    measure()
  }

  directions.observe(document.documentElement, { subtree: true, attributeFilter: ['dir'] })
  const unsubscribe = subscribe(refresh)
  queueFlush(refresh)
  return () => {
    hasStopped = true
    unsubscribe()
    hover.stop()
    sizes.disconnect()
    directions.disconnect()
  }
}

const SIDES = ['left', 'right', 'top', 'bottom', 'width', 'height'] as const

/** Tells the indicator's styles by custom properties where the item is, and whether there is one. */
export function writeItemRect(indicator: HTMLElement, prefix: string, rect: ItemRect | undefined) {
  for (const side of SIDES) {
    if (rect) indicator.style.setProperty(`${prefix}-${side}`, `${rect[side]}px`)
    else indicator.style.removeProperty(`${prefix}-${side}`)
  }
  indicator.toggleAttribute('data-visible', rect !== undefined)
}
