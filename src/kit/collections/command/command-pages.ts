import type { ChangeCause } from '#kit/core/state/change-source.ts'
import { createChange } from '#kit/core/state/change.ts'
import { sameValue } from '#kit/core/state/store.ts'
import type { Cause, CommandHighlight } from './command-highlight.ts'
import type { CommandContext } from './command-state.ts'

/** A path of pages, with what is typed on the last one and what was on those before. */
type Place = { readonly pages: readonly string[]; readonly query: string; readonly queries: readonly string[] }
type Setup = {
  readonly because: CommandHighlight['because']
  readonly setQuery: (query: string, request: Cause) => boolean
}

/** Opens and closes the palette's pages, each with a query of its own. */
export function createCommandPages(context: CommandContext, { because, setQuery }: Setup) {
  const { store } = context
  const change = createChange(context)
  let going: { readonly to: Place; readonly request: Cause } | undefined

  const setPages = (pages: readonly string[], { reason = 'imperative', event }: ChangeCause = {}): boolean =>
    because({ reason, event }, () => change('pages', pages, { reason, event }))
  const go = (to: Place, { reason = 'imperative', event }: ChangeCause): boolean => {
    going = { to, request: { reason, event } }
    setPages(to.pages, going.request)
    return sameValue(store.get().pages, to.pages)
  }
  // A page that controls the path may change it later, or not at all.
  const hasArrived = () => going !== undefined && sameValue(store.get().pages, going.to.pages)
  store.subscribe((_live, _quiet, changed) => {
    if (!changed.includes('pages')) return
    const arrived = hasArrived() ? going : undefined
    going = undefined
    if (!arrived) return
    setQuery(arrived.to.query, arrived.request)
    store.set({ queries: arrived.to.queries })
  })

  return {
    setPages,
    /** The new page is there, but not yet its query. */
    isTurning: hasArrived,
    /** Opens a page from the present one, or from another that the path leads to. */
    push: (page: string, request: ChangeCause = {}, from?: readonly string[]): boolean => {
      const { pages, query, queries } = store.get()
      const saved = [...pages.map((_, level) => queries[level] ?? ''), query]
      const isHere = !from || sameValue(from, pages)
      return go({ pages: [...(from ?? pages), page], query: '', queries: isHere ? saved : [] }, request)
    },
    pop: (request: ChangeCause = {}): boolean => {
      const { pages, queries } = store.get()
      const level = pages.length - 1
      if (level < 0) return false
      return go(
        { pages: pages.slice(0, level), query: queries[level] ?? '', queries: queries.slice(0, level) },
        request,
      )
    },
  }
}
export type CommandPages = ReturnType<typeof createCommandPages>
