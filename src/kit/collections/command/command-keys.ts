import { listStep } from '#kit/behaviours/list-keys.ts'
import { isApple } from '#kit/core/input/page.ts'
import type { Cause, CommandHighlight } from './command-highlight.ts'
import type { CommandList } from './command-list.ts'
import type { CommandPages } from './command-pages.ts'
import type { CommandContext } from './command-state.ts'

type Setup = {
  readonly list: CommandList
  readonly highlight: CommandHighlight
  readonly pages: CommandPages
  readonly run: (value: string, request: Cause) => void
  readonly setQuery: (query: string, request: Cause) => boolean
}

/** Handles the keys of the palette, all of which go to its search field. */
export function createCommandKeys(context: CommandContext, { list, highlight, pages, run, setQuery }: Setup) {
  const { store } = context
  const { listbox } = list

  const press = (event: KeyboardEvent) => {
    event.preventDefault()
    // The key may still be held that opened the palette, or this page of it.
    if (event.repeat) return
    const { highlighted } = store.get()
    const item = highlighted === null ? undefined : listbox.element(highlighted)
    if (item?.matches('a[href]')) item.click()
    else if (highlighted !== null) run(highlighted, { reason: 'item-press', event })
  }

  return (event: KeyboardEvent, input: HTMLInputElement) => {
    const { key, altKey } = event
    const { query, pages: path } = store.get()
    const step = altKey && key === 'ArrowUp' ? undefined : listStep(event, { apple: isApple() })
    if (step !== undefined) {
      event.preventDefault()
      const target = listbox.stepKey(step)
      if (target !== undefined) highlight.setValue(target, { reason: 'list-navigation', event })
    } else if (key === 'Enter') press(event)
    else if (key === 'Escape' && (query || path.length > 0)) {
      event.preventDefault()
      const request = { reason: 'escape-key', event } as const
      if (query) setQuery('', request)
      else pages.pop(request)
    } else if (key === 'Backspace' && !input.value && path.length > 0) {
      event.preventDefault()
      pages.pop({ reason: 'back', event })
    }
  }
}
