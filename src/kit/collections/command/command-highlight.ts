import type { ChangeCause, ChangeReason } from '#kit/core/state/change-source.ts'
import { createChange } from '#kit/core/state/change.ts'
import { queueFlush } from '#kit/core/state/flush-queue.ts'
import type { CommandList } from './command-list.ts'
import type { CommandContext } from './command-state.ts'

export type Cause = { readonly reason: ChangeReason; readonly event?: Event }
const NO_CAUSE: Cause = { reason: 'imperative' }

/** Keeps one item highlighted, which is the palette's value: the best match, until the person moves on. */
export function createCommandHighlight(
  context: CommandContext,
  { listbox, filterQuery }: CommandList,
  isTurningPage: () => boolean,
) {
  const { store } = context
  const changeKey = createChange(context)
  /** Why the query or the page is changing. */
  let cause: Cause | undefined
  /** Why a page was opened whose items aren't rendered yet. */
  let arriving: Cause | undefined
  let arrival: ReturnType<typeof setTimeout> | undefined
  let echo: ReturnType<typeof setTimeout> | undefined

  const setValue = (value: string | null, { reason = 'imperative', event }: ChangeCause = {}): boolean => {
    if (value === store.get().value) return false
    const index = listbox.entries().findIndex(({ key }) => key === value)
    return changeKey('value', value, { reason, event, index })
  }
  /** What should be highlighted now. Force gives up the present item for the best one. */
  const findValue = (isForced: boolean): string | null => {
    const { value, settled } = store.get()
    const isAutomatic = context.options().autoHighlight !== false
    if (!listbox.visibleData() && !settled) return value
    const stays = !(isForced && isAutomatic) && listbox.entries().some(({ key }) => key === value)
    const best = isAutomatic ? listbox.firstEnabled() : undefined
    return stays ? value : (best?.key ?? null)
  }
  const settle = (isForced: boolean, request: Cause) => setValue(findValue(isForced), request)
  const takeCause = () => {
    const taken = cause ?? NO_CAUSE
    cause = undefined
    return taken
  }
  const arrive = () => {
    clearTimeout(arrival)
    if (arriving) settle(true, arriving)
    arriving = undefined
  }

  // The first highlight is set without a word to the page: the user didn't ask for it.
  if (context.options().value === undefined) {
    const value = findValue(false)
    store.set({ value, highlighted: value })
  }
  let seen = { filter: filterQuery(), pages: store.get().pages }
  store.subscribe((_live, _quiet, changed) => {
    if (isTurningPage()) return
    const { pages, value: before } = store.get()
    const { filter: lastFilter, pages: lastPages } = seen
    seen = { filter: filterQuery(), pages }
    if (pages !== lastPages && !listbox.visibleData()) {
      arriving = takeCause()
      arrival = setTimeout(arrive)
    } else if (arriving) {
      if (changed.includes('mounts')) arrive()
    } else if (pages !== lastPages || seen.filter !== lastFilter) settle(true, takeCause())
    else if (['items', 'mounts', 'settled'].some(key => changed.includes(key))) {
      settle(false, before === null ? NO_CAUSE : { reason: 'item-removed' })
    }
    const { value, highlighted } = store.get()
    if (value !== highlighted) listbox.highlight(value, { focus: false })
  })

  let { autoHighlight } = context.options()
  const resettle = () => settle(false, NO_CAUSE)
  context.onOptions(options => {
    if (options.autoHighlight !== autoHighlight) queueFlush(resettle)
    autoHighlight = options.autoHighlight
  })
  context.onDestroy(() => {
    clearTimeout(arrival)
    clearTimeout(echo)
  })

  return {
    setValue,
    /** Changes the query or the page; the highlight that follows has the same cause. */
    because: (request: Cause, change: () => boolean): boolean => {
      const outer = cause
      cause = request
      const hasChanged = change()
      if (!hasChanged) cause = outer
      return hasChanged
    },
    /** Tells a page that controls both of a new query and the highlight that goes with it at once. */
    foresee: (query: string, request: Cause) => {
      const { query: givenQuery, value, filter } = context.options()
      const state = store.get()
      if (givenQuery === undefined || value === undefined || filter === false || state.composingFrom !== null) return
      store.view({ ...state, query }, () => settle(true, request))
      clearTimeout(echo)
      echo = setTimeout(() => {
        if (store.get().query !== query) settle(true, NO_CAUSE)
      })
    },
  }
}
export type CommandHighlight = ReturnType<typeof createCommandHighlight>
