import type { ListNavigation } from '#kit/behaviours/list-navigation.ts'
import { type ListStep, stepEntry } from '#kit/behaviours/list-steps.ts'
import { scrollIntoViewWithin } from '#kit/behaviours/scroll-into-view.ts'
import { isPrintableKey } from '#kit/behaviours/typeahead.ts'
import { isRtl } from '#kit/core/input/page.ts'
import type { Store } from '#kit/core/state/store.ts'
import type { ListboxChoice } from './listbox-choice.ts'
import type { ListboxState } from './listbox.ts'

const PAGE = 10

type Setup = {
  readonly store: Store<ListboxState>
  readonly listbox: ListNavigation
  readonly choice: ListboxChoice
  readonly loop: () => boolean
}

/** Handles the keys of a listbox. */
export function createListboxKeys({ store, listbox, choice, loop }: Setup) {
  const moveTo = (key: string, current: string | null, event: KeyboardEvent) => {
    event.preventDefault()
    if (key === current) return
    listbox.highlight(key, { event })
    const item = listbox.element(key)
    // Where the list itself doesn't scroll, what is around it does.
    if (item && store.get().keepInView) scrollIntoViewWithin(item)
  }
  const type = (event: KeyboardEvent, current: string | null): boolean => {
    const found = listbox.search(event.key, current)
    if (!found) return false
    moveTo(found.key, current, event)
    choice.follow(found.key, event)
    return true
  }
  const move = (step: ListStep, current: string | null, event: KeyboardEvent) => {
    const isRange = event.shiftKey && store.get().multiple
    const isSingle = step === 1 || step === -1
    const target = stepEntry(listbox.entries(), current, step, {
      loop: isSingle && !isRange && loop(),
      skipDisabled: true,
    })
    if (!target) return
    moveTo(target.key, current, event)
    if (isRange) choice.extend(target.key, current ?? undefined, event)
    else choice.follow(target.key, event)
  }

  return (event: KeyboardEvent, list: HTMLElement) => {
    const { key, ctrlKey, metaKey, shiftKey, altKey } = event
    const { multiple, orientation, highlighted, stop } = store.get()
    const current = highlighted ?? stop
    if (altKey) return
    if ((ctrlKey || metaKey) && !shiftKey && key.toLowerCase() === 'a') {
      if (!multiple) return
      event.preventDefault()
      return choice.toggleAll(event)
    }
    const step = stepOf(key, orientation, list)
    if (step !== undefined) return move(step, current, event)
    if (key === ' ' && listbox.typing()) {
      if (type(event, current)) return
      listbox.resetTyping()
    }
    if (key === ' ' || key === 'Enter') {
      if (current === null) return
      event.preventDefault()
      // A held key would choose the item and let it go again and again.
      if (event.repeat) return
      const item = listbox.element(current)
      if (key === 'Enter' && item?.matches('a[href]')) item.click()
      else choice.choose(current, event, event)
    } else if (isPrintableKey(event)) type(event, current)
  }
}

function stepOf(key: string, orientation: ListboxState['orientation'], list: HTMLElement): ListStep | undefined {
  if (key === 'Home') return 'first'
  if (key === 'End') return 'last'
  if (key === 'PageDown') return PAGE
  if (key === 'PageUp') return -PAGE
  const [next, previous] = orientation === 'vertical' ? ['ArrowDown', 'ArrowUp'] : ['ArrowRight', 'ArrowLeft']
  if (key !== next && key !== previous) return undefined
  const isForwards = key === next
  return isForwards === (orientation === 'vertical' || !isRtl(list)) ? 1 : -1
}
