import { holdShared, type SharedHolds } from '#kit/behaviours/shared-hold.ts'
import type { SlotSpec } from '#kit/core/declaring/declaration.ts'
import { queueFlush } from '#kit/core/state/flush-queue.ts'
import { injectStyles } from '#kit/core/parts/inject-styles.ts'
import type { Store } from '#kit/core/state/store.ts'

const MIRROR_STYLES =
  '@layer ui-sdk{:where([data-mirror][aria-hidden]){display:inline-block}:where([data-mirror][aria-hidden]:dir(rtl)){scale:-1 1}}'

/** Selectors of what encloses the icon. */
type Around = { readonly item: string; readonly list: string }
const props = { mirror: 'boolean', id: 'id', item: { kind: 'value', from: 'item.value' } } as const

/** An icon of an item: styles can make room for icons in a list that has some. */
export const itemIconSlot = (around: Around = { item: '[role="option"]', list: '[role="listbox"]' }) =>
  ({
    props,
    attrs: (_, { props: { mirror } }) => ({ 'aria-hidden': 'true', 'data-mirror': mirror ? '' : null }),
    bind: (element, { store }) => {
      injectStyles(element.ownerDocument, 'ui-sdk-mirror', MIRROR_STYLES)
      return markAround(element, store, around)
    },
  }) satisfies SlotSpec<object, unknown, typeof props>

const holds = { 'data-has-icon': new Map(), 'data-has-icons': new Map() } satisfies Record<string, SharedHolds<Element>>

/** Marks the item and the list, which may come into the document only after the icon. */
function markAround(icon: HTMLElement, store: Store, { item, list }: Around): () => void {
  const releases: (() => void)[] = []
  let itemElement: Element | null = null
  let listElement: Element | null = null
  let unsubscribe: (() => void) | undefined
  let hasStopped = false
  const mark = () => {
    if (!itemElement) {
      itemElement = icon.closest(item)
      if (itemElement) releases.push(holdMark(itemElement, 'data-has-icon'))
    }
    if (itemElement && !listElement) {
      listElement = itemElement.closest(list)
      if (listElement) releases.push(holdMark(listElement, 'data-has-icons'))
    }
    if (listElement) unsubscribe?.()
  }
  mark()
  if (!listElement) {
    queueFlush(() => {
      if (hasStopped) return
      mark()
      if (!listElement) unsubscribe = store.subscribe(mark)
    })
  }
  return () => {
    hasStopped = true
    unsubscribe?.()
    for (const release of releases) release()
  }
}

const holdMark = (element: Element, name: keyof typeof holds) =>
  holdShared(holds[name], element, () => {
    element.setAttribute(name, '')
    return () => element.removeAttribute(name)
  })
