import { visibleText } from '#kit/behaviours/visible-text.ts'
import { eventSource, withSource } from '#kit/core/state/change-source.ts'
import { queueFlush } from '#kit/core/state/flush-queue.ts'
import { createOrderedRegistry } from '#kit/core/parts/ordered-registry.ts'
import { closestComposed } from '#kit/core/input/page.ts'
import type { Store } from '#kit/core/state/store.ts'
import type { MenuInternal } from './menu-internal.ts'

type EntrySource = {
  readonly key: string
  /** What choosing the item does. The event may be over already, and then comes with another one for the page. */
  readonly activate: (event: Event, selection?: Event) => void
  /** The name that the page gives the item, in place of its text. */
  readonly label?: () => string | undefined
  /** The menu that opens from the item. */
  readonly submenu?: MenuInternal
}

/** An item of an open menu, as keys and pointer reach it; what few of them ask for is read when they do. */
export class MenuEntry {
  readonly key: string
  readonly el: HTMLElement
  readonly activate: EntrySource['activate']
  readonly submenu: MenuInternal | undefined
  readonly #label: EntrySource['label']

  constructor(el: HTMLElement, { key, activate, label, submenu }: EntrySource) {
    this.key = key
    this.el = el
    this.activate = activate
    this.submenu = submenu
    this.#label = label
  }

  get label(): string {
    return this.#label?.() ?? visibleText(this.el)
  }
  get disabled(): boolean {
    return this.el.getAttribute('aria-disabled') === 'true'
  }

  /** Chooses the item without a click. A link is clicked all the same: nothing else follows it. */
  choose(event: Event) {
    const { el, submenu } = this
    if (!submenu && el.matches('a[href]')) withSource(eventSource('item-press', event), () => el.click())
    else this.activate(event)
  }
}

/** The items of one menu. The highlighted one carries `data-highlighted`, without being rendered for it. */
export function createMenuEntries(
  store: Store<{ highlighted: string | null }>,
  popup: () => HTMLElement | undefined,
  onItemsGone: () => void,
) {
  const registry = createOrderedRegistry<MenuEntry>()
  const byElement = new Map<Element, MenuEntry>()
  let marked: HTMLElement | undefined

  const get = (key: string | null) => {
    const entry = key === null ? undefined : registry.get(key)
    return entry?.el.isConnected ? entry : undefined
  }
  const mark = () => {
    const element = get(store.get().highlighted)?.el
    if (element === marked) return
    marked?.removeAttribute('data-highlighted')
    element?.setAttribute('data-highlighted', '')
    marked = element
  }
  store.subscribe((_liveOnly, _quiet, changed) => {
    if (changed.includes('highlighted')) mark()
  })
  /** Leaves out hidden items, unless the whole menu is hidden and only asked about. */
  const reachability = () => {
    const content = popup()
    const isShown = !content || (!closestComposed(content, '[inert]') && isVisible(content))
    return ({ el }: MenuEntry) => !isShown || (!el.closest('[inert]') && isVisible(el))
  }

  return {
    register: (el: HTMLElement, source: EntrySource): (() => void) => {
      const entry = new MenuEntry(el, source)
      const remove = registry.add(entry)
      byElement.set(el, entry)
      if (store.get().highlighted === entry.key) mark()
      return () => {
        remove()
        if (byElement.get(el) === entry) byElement.delete(el)
        if (el === marked) mark()
        queueFlush(onItemsGone)
      }
    },
    get,
    has: (key: string) => registry.get(key) !== undefined,
    of: (element: Element | null): MenuEntry | undefined => (element ? byElement.get(element) : undefined),
    list: (): readonly MenuEntry[] => registry.list().filter(reachability()),
    /** The nearest item after or before the current one; without one, the first or the last. */
    next: (current: MenuEntry | undefined, direction: 1 | -1, loop = false): MenuEntry | undefined => {
      const all = registry.list()
      const isReachable = reachability()
      const index = current ? all.indexOf(current) : -1
      const from = index < 0 && direction < 0 ? all.length : index
      for (let step = 1; step <= all.length; step++) {
        const place = from + step * direction
        const entry = loop ? all.at(place % all.length) : all[place]
        if (entry && isReachable(entry)) return entry
      }
      return undefined
    },
  }
}
export type MenuEntries = ReturnType<typeof createMenuEntries>

const isVisible = (element: Element) => element.checkVisibility({ visibilityProperty: true })
