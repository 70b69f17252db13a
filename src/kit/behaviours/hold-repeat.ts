import type { HoldEnd, HoldInfo } from './hold-press.ts'
import { attachHold } from './hold.ts'

export type HoldStep = { readonly event: Event; readonly input: string; readonly count: number }
export type HoldRepeatOptions = {
  readonly delay?: number
  readonly repeat?: number
  readonly keys?: readonly string[]
  readonly disabled?: () => boolean
  /** False refuses the press. */
  readonly onPress?: (info: HoldInfo) => boolean | void
  /** False ends the stepping. */
  readonly onStep: (step: HoldStep) => boolean | void
  readonly onEnd?: (end: HoldStep) => void
}

/**
 * Makes a button step when it is pressed, and go on while it is held. `onRefused` learns of a press that comes to
 * nothing. The result ends it all.
 */
export function createHoldRepeat(
  element: HTMLElement,
  { delay = 400, repeat = 60, keys, disabled, onPress, onStep, onEnd }: HoldRepeatOptions,
  onRefused?: (info: HoldInfo) => void,
): () => void {
  let count = 0
  let goesOn = true
  let isAttached = true
  let pointer: PointerWatch | undefined

  const step = ({ event, input }: HoldInfo | HoldEnd) => {
    if (goesOn) goesOn = onStep({ event, input, count: ++count }) !== false
  }
  const press = (info: HoldInfo): boolean => {
    if (onPress?.(info) === false) {
      onRefused?.(info)
      return false
    }
    count = 0
    goesOn = true
    const { event, input } = info
    // A finger may be about to scroll: it steps when it is lifted, or once it has stayed.
    if (!isTouching(input)) {
      const blur = blurDuring(element, () => step(info))
      if (blur) {
        onRefused?.(info)
        onEnd?.({ event: blur, input, count })
      }
      if (blur || !isAttached) return false
    }
    pointer = 'key' in event ? undefined : watchPointerOver(element, event)
    return true
  }

  const detach = attachHold(element, {
    delay,
    repeat,
    keys,
    disabled,
    tolerance: Infinity,
    onPress: press,
    onHold: info => {
      if (pointer?.isOver() !== false) step(info)
      return goesOn
    },
    onEnd: end => {
      const { event, input, held, canceled } = end
      if (isTouching(input) && !held && !canceled && pointer?.isOver() && !disabled?.()) step(end)
      pointer?.stop()
      onEnd?.({ event, input, count })
    },
  })
  return () => {
    isAttached = false
    detach()
    pointer?.stop()
  }
}

const isTouching = (input: string) => input === 'touch' || input === 'pen'

/** The event with which the element lost focus while the function ran. */
function blurDuring(element: HTMLElement, work: () => void): FocusEvent | undefined {
  let blur: FocusEvent | undefined
  const note = (event: FocusEvent) => {
    blur = event
  }
  element.addEventListener('blur', note)
  work()
  element.removeEventListener('blur', note)
  return blur
}

type PointerWatch = ReturnType<typeof watchPointerOver>

/** Whether the pointer is over the place where the element was pressed. */
function watchPointerOver(element: HTMLElement, { pointerId }: PointerEvent) {
  const { left, right, top, bottom } = element.getBoundingClientRect()
  const listening = new AbortController()
  let isOver = true
  const follow = (event: PointerEvent) => {
    if (event.pointerId !== pointerId) return
    const { clientX: x, clientY: y } = event
    isOver = x >= left && x <= right && y >= top && y <= bottom
  }
  element.ownerDocument.addEventListener('pointermove', follow, { signal: listening.signal })
  return { isOver: () => isOver, stop: () => listening.abort() }
}
