import { isApple } from '#kit/core/input/page.ts'
import type { ListNavigation } from './list-navigation.ts'
import type { ListStep } from './list-steps.ts'
import { isPrintableKey } from './typeahead.ts'

type Steps = { readonly [key: string]: ListStep | undefined }

const PAGE = 10
const STEPS: Steps = { ArrowDown: 1, ArrowUp: -1, PageDown: PAGE, PageUp: -PAGE }
const STEPS_TO_ENDS: Steps = { ArrowDown: 'last', ArrowUp: 'first' }
const STEPS_WITH_CONTROL: Steps = { n: 1, p: -1 }
const ENDS: Steps = { Home: 'first', End: 'last' }

/** The step that a key means in lists whose text field keeps Home and End. */
export function listStep(event: KeyboardEvent, { apple }: { readonly apple: boolean }): ListStep | undefined {
  const { key, metaKey, ctrlKey, altKey, shiftKey } = event
  const step = (metaKey ? STEPS_TO_ENDS[key] : undefined) ?? STEPS[key]
  if (step !== undefined) return step
  return apple && ctrlKey && !metaKey && !altKey && !shiftKey ? STEPS_WITH_CONTROL[key] : undefined
}

type Keydown = {
  readonly listbox: Pick<ListNavigation, 'move' | 'element'>
  readonly highlighted: string | null
  readonly choose: (key: string, event: KeyboardEvent) => void
  readonly focusInput: () => void
}

/** The keys of a list that has the focus while a text field belongs to it. */
export function listKeydown(event: KeyboardEvent, { listbox, highlighted, choose, focusInput }: Keydown) {
  const { key } = event
  const step = ENDS[key] ?? listStep(event, { apple: isApple() })
  if (step !== undefined) {
    event.preventDefault()
    listbox.move(step, event)
  } else if (key === 'Enter' || key === ' ') {
    event.preventDefault()
    if (highlighted === null) return
    const element = listbox.element(highlighted)
    // A link that is followed by a click can also open in a new tab.
    if (key === 'Enter' && element?.matches('a[href]')) element.click()
    else choose(highlighted, event)
  } else if (isPrintableKey(event)) focusInput()
}
