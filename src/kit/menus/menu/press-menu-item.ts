import { opensElsewhere } from '#kit/core/input/page.ts'
import { isAwaited } from '#kit/core/state/run-action.ts'
import type { MenuEntries } from './menu-entries.ts'
import type { MenuInternal } from './menu-internal.ts'

export type MenuItemProps = {
  readonly value?: string
  readonly disabled?: boolean
  readonly closeOnSelect?: boolean
  readonly onSelect?: (event: Event) => unknown
}

/** Events that have chosen an item. */
const handled = new WeakSet<Event>()

/**
 * Chooses an item: its own handler runs, then the menu's, and the menu closes when both have succeeded. The page can
 * call that off by preventing the default of the selection event.
 */
export function pressMenuItem(menu: MenuInternal, key: string, props: MenuItemProps, event: Event, selection = event) {
  const { actions, root, closes } = menu
  const { value, disabled, closeOnSelect, onSelect } = props
  if (disabled || actions.isPending(key)) return
  handled.add(event)
  let isKept = false
  const action = () => {
    const results = [onSelect?.(selection)]
    if (!selection.defaultPrevented && value !== undefined) results.push(root.options().onAction?.(value, { event }))
    isKept = selection.defaultPrevented || closeOnSelect === false
    if (isKept) menu.showNews()
    const awaited = results.filter(isAwaited)
    return awaited.length > 0 ? settleAll(awaited) : undefined
  }
  actions.run(key, action, event, () => {
    if (!isKept && menu.closes === closes) menu.closeAll(event)
  })
}

async function settleAll(results: readonly PromiseLike<unknown>[]) {
  const settled = await Promise.allSettled(results)
  const failure = settled.find(result => result.status === 'rejected')
  if (failure) throw failure.reason
}

/**
 * Chooses a link item also when the page follows the link itself: a router calls the click off, and with it the item's
 * own handling. The result ends that.
 */
export function watchRoutedClicks(content: HTMLElement, entries: MenuEntries): () => void {
  const onClick = (click: MouseEvent) => {
    const link = click.target instanceof Element ? click.target.closest('a[href][role="menuitem"]') : null
    const entry = entries.of(link)
    if (!link || !entry || entry.submenu || opensElsewhere(click, link)) return
    const onEnd = (event: Event) => {
      const isRouted = event === click && event.defaultPrevented && !handled.has(event)
      if (isRouted) entry.activate(event, new Event('select', { cancelable: true }))
    }
    window.addEventListener('click', onEnd, { once: true })
  }
  content.addEventListener('click', onClick, true)
  return () => content.removeEventListener('click', onClick, true)
}
