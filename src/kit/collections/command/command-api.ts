import { keepLast } from '#kit/behaviours/keep-last.ts'
import type { Part } from '#kit/core/parts/part.ts'
import type { ChangeCause } from '#kit/core/state/change-source.ts'
import { createListResults } from '../list-parts/list-results.ts'
import { createQueryInput } from '../list-parts/query-input.ts'
import { type CommandItemProps, createCommandActions } from './command-actions.ts'
import { itemsByValue } from './command-data.ts'
import { type Cause, createCommandHighlight } from './command-highlight.ts'
import { createCommandKeys } from './command-keys.ts'
import { createCommandList } from './command-list.ts'
import { createCommandPages } from './command-pages.ts'
import type { CommandContext } from './command-state.ts'

export function createCommandApi(context: CommandContext) {
  const { store } = context
  const list = createCommandList(context)
  const { listbox, loadMore, filterQuery } = list
  const input = createQueryInput(context, filterQuery)
  const parts = new Map<string, Part<CommandItemProps>>()

  const changeQuery = (query: string, request: Cause, change: () => boolean): boolean => {
    const hasChanged = highlight.because(request, change)
    if (hasChanged) highlight.foresee(query, request)
    return hasChanged
  }
  const setQuery = (query: string, request: Cause) =>
    changeQuery(query, request, () => input.setQuery(query, request.reason, request.event))
  const dataItems = keepLast(itemsByValue)
  const dataItem = (value: string) => {
    const { items, emptyItems, pages: path } = store.get()
    return dataItems(items, emptyItems, path).get(value)
  }

  const pages = createCommandPages(context, { because: (...args) => highlight.because(...args), setQuery })
  const highlight = createCommandHighlight(context, list, pages.isTurning)
  const run = createCommandActions(context, {
    push: pages.push,
    dataItem,
    itemPart: value => parts.get(value)?.props,
  })
  const results = createListResults(context, { ...list, isShown: () => true })

  return {
    id: context.id,
    getValue: () => store.get().value,
    setValue: highlight.setValue,
    getQuery: () => store.get().query,
    setQuery: (query: string, { reason = 'imperative', event }: ChangeCause = {}) => setQuery(query, { reason, event }),
    getPages: () => store.get().pages,
    setPages: pages.setPages,
    push: (page: string, request?: ChangeCause) => pages.push(page, request),
    pop: pages.pop,
    /** Runs an item: the highlighted one, unless another is named. */
    run: (value = store.get().highlighted) => {
      if (value !== null) run(value, { reason: 'item-press' })
    },
    focus: () => context.element('input')?.focus({ preventScroll: true }),
    internal: {
      listbox,
      loadMore,
      run,
      dataItem,
      ...results,
      isItemDisabled: (key: string, disabled = false) => disabled || dataItem(key)?.item.disabled === true,
      registerItem: (part: Part<CommandItemProps>): (() => void) => {
        parts.set(part.key, part)
        return () => {
          if (parts.get(part.key) === part) parts.delete(part.key)
        }
      },
      hover: (key: string, event: PointerEvent) => {
        if (event.pointerType === 'touch' || listbox.isItemDisabled(key)) return
        highlight.setValue(key, { reason: 'item-hover', event })
      },
      typed: (query: string, event: Event) =>
        changeQuery(query, { reason: 'input-change', event }, () => input.typed(query, event)),
      compositionEnd: input.compositionEnd,
      onKeyDown: createCommandKeys(context, { list, highlight, pages, run, setQuery }),
      activeDescendant: () => {
        const { highlighted } = store.get()
        const item = highlighted === null ? undefined : listbox.element(highlighted)
        return item?.isConnected ? item.id : null
      },
    },
  }
}
export type CommandApi = ReturnType<typeof createCommandApi>
