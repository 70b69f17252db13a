import { isInHoverSafeArea } from './hover-safe-area.ts'

type HoverIntentOptions = {
  readonly trigger: () => HTMLElement | undefined
  readonly popup: () => HTMLElement | undefined
  /** Whether the popup is there only for the pointer. */
  readonly closesOnLeave: () => boolean
  readonly closeDelay: () => number
  readonly close: (event: PointerEvent) => void
}

/** Tells from the ways of the pointer whether it wants a popup to open or close. */
export function createHoverIntent({ trigger, popup, closesOnLeave, closeDelay, close }: HoverIntentOptions) {
  let openTimer: ReturnType<typeof setTimeout> | undefined
  let closeTimer: ReturnType<typeof setTimeout> | undefined
  let stopFollowing = () => {}

  const stay = () => {
    clearTimeout(closeTimer)
    stopFollowing()
  }
  const clear = () => {
    clearTimeout(openTimer)
    stay()
  }
  const closeSoon = (event: PointerEvent) => {
    stay()
    closeTimer = setTimeout(() => close(event), closeDelay())
  }
  const isOnItsWay = ({ clientX, clientY }: PointerEvent) => {
    const boxes = [trigger(), popup()].map(element => element?.getBoundingClientRect())
    const [from, to] = boxes
    return !!from && !!to && isInHoverSafeArea(clientX, clientY, from, to)
  }
  const follow = () => {
    const { ownerDocument } = trigger() ?? document.body
    const onMove = (event: PointerEvent) => {
      if (!isOnItsWay(event)) closeSoon(event)
    }
    const { documentElement } = ownerDocument
    stopFollowing()
    ownerDocument.addEventListener('pointermove', onMove)
    // Nothing moves any more once the pointer is outside the window.
    documentElement.addEventListener('pointerleave', closeSoon)
    stopFollowing = () => {
      ownerDocument.removeEventListener('pointermove', onMove)
      documentElement.removeEventListener('pointerleave', closeSoon)
    }
  }

  return {
    /** The pointer is on the trigger or the popup: nothing closes. */
    stay,
    clear,
    /** The pointer rests on a trigger. */
    enter: (event: PointerEvent, delay: number, open: () => void) => {
      if (event.pointerType === 'touch') return
      clear()
      openTimer = setTimeout(open, delay)
    },
    leave: (event: PointerEvent) => {
      if (event.pointerType === 'touch') return
      clearTimeout(openTimer)
      if (!closesOnLeave()) return
      if (isOnItsWay(event)) follow()
      else closeSoon(event)
    },
  }
}
