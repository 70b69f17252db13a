import { checkedAttrs } from '#kit/behaviours/state-attributes.ts'
import { enterFresh, enterTransition, exitThen } from '#kit/behaviours/transitions.ts'

type Indicated = {
  readonly checked: () => boolean | 'indeterminate'
  /** Whether that has changed since the component is there: at first nothing moves. */
  readonly isChanged: () => boolean
  readonly finishExit: () => void
  readonly subscribe: (listener: () => void) => () => void
}

/** Plays an indicator's transitions when what it marks is checked, and when it no longer is. */
export function animateIndicator(element: HTMLElement, { checked, isChanged, finishExit, subscribe }: Indicated) {
  let isOn = checked() !== false
  let cancel = isOn && isChanged() ? enterFresh(element) : undefined
  const unsubscribe = subscribe(() => {
    const now = checked()
    // The transitions start from these, so they can't wait for the page to render.
    for (const [name, value] of Object.entries(checkedAttrs(now))) element.toggleAttribute(name, value !== null)
    if ((now !== false) === isOn) return
    isOn = !isOn
    cancel?.()
    cancel = isOn ? enterTransition(element) : exitThen(element, finishExit)
  })
  return () => {
    unsubscribe()
    cancel?.()
  }
}
