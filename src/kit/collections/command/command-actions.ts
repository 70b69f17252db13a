import { announcePending } from '#kit/core/state/announce-pending.ts'
import { eventSource } from '#kit/core/state/change-source.ts'
import { showsError } from '#kit/core/parts/part-lookups.ts'
import { isAwaited, runAction } from '#kit/core/state/run-action.ts'
import type { PlacedItem } from './command-data.ts'
import type { Cause } from './command-highlight.ts'
import type { CommandPages } from './command-pages.ts'
import type { CommandContext } from './command-state.ts'

/** What an item part does when it is chosen. */
export type CommandItemProps = {
  readonly disabled?: boolean
  /** The page that the item opens. */
  readonly page?: string
  readonly onSelect?: (event: Event) => unknown
}
type Setup = {
  readonly push: CommandPages['push']
  readonly dataItem: (value: string) => PlacedItem | undefined
  readonly itemPart: (value: string) => CommandItemProps | undefined
}

/** Runs items, and shows which are still at it and which failed. */
export function createCommandActions(context: CommandContext, { push, dataItem, itemPart }: Setup) {
  const { store } = context
  const setPending = (key: string, pending: boolean) => {
    const others = store.get().pending.filter(other => other !== key)
    store.set({ pending: pending ? [...others, key] : others })
  }
  announcePending(context, () => store.get().pending.length > 0)

  return (value: string, { reason, event }: Cause) => {
    const part = itemPart(value)
    const data = dataItem(value)
    const { pending, error } = store.get()
    if (!part && !data) return
    if (part?.disabled || data?.item.disabled || pending.includes(value)) {
      if (event?.type === 'click') event.preventDefault()
      return
    }
    if (error?.key === value) store.set({ error: null })
    // Keys are called off as soon as they are used; the page can call off the selection.
    const selection = event && !event.defaultPrevented ? event : new Event('select', { cancelable: true })
    const page = part?.page ?? (data?.item.items && value)
    const action = () => {
      const results = [part?.onSelect?.(selection)]
      if (selection.defaultPrevented) return allOf(results)
      if (page === undefined) results.push(context.options().onAction?.(value, { event: selection }))
      else push(page, { reason, event }, data?.path)
      return allOf(results)
    }
    runAction(action, eventSource(reason, event), {
      pending: isPending => setPending(value, isPending),
      done: () => {},
      failed: failure => store.set({ error: { key: value, reason: failure } }),
      isShown: () => showsError(context.parts(), 'item', value),
    })
  }
}

function allOf(results: readonly unknown[]): unknown {
  const awaited = results.filter(isAwaited)
  return awaited.length > 0 ? Promise.all(awaited) : undefined
}
