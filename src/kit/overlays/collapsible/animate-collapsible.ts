import { enterTransition, exitThen } from '#kit/behaviours/transitions.ts'
import { setOpenAttrs } from '#kit/behaviours/state-attributes.ts'
import { focusByKit } from '#kit/core/input/modality.ts'
import { deepActiveElement } from '#kit/core/input/page.ts'
import { watchFindable } from '../find-in-page/watch-findable.ts'

/** How a panel opens: it was open from the start, at once, or by the page's transitions. */
export type Opening = 'mount' | 'instant' | 'animate'

export type CollapsiblePanel = {
  /** Writes the size that styles animate: a length, or "auto". */
  readonly size: (element: HTMLElement, height: string, width: string) => void
  readonly isOpen: () => boolean
  /** Whether the panel stays visible while it closes. */
  readonly isExiting: () => boolean
  readonly isFindable: () => boolean
  readonly opening: () => Opening
  /** The browser's search has found something inside. */
  readonly reveal: (event: Event) => void
  /** Gets the focus when the panel closes around it. */
  readonly trigger: () => HTMLElement | undefined
  readonly subscribe: (listener: () => void) => () => void
  /** Told when the panel has opened or closed completely. */
  readonly settled: (open: boolean) => void
  readonly exited: () => void
}

/** Opens and closes a panel between no size and that of its content. */
export function animateCollapsible(element: HTMLElement, panel: CollapsiblePanel): () => void {
  let wasOpen = panel.isOpen()
  let cancel = () => {}
  const size = (height: string, width = height) => panel.size(element, height, width)
  const findable = watchFindable(element, {
    shown: () => panel.isOpen() || panel.isExiting(),
    findable: panel.isFindable,
    reveal: panel.reveal,
  })

  const open = () => {
    const opening = panel.opening()
    cancel()
    if (opening === 'mount') {
      const frame = requestAnimationFrame(() => finishAnimations(element))
      cancel = () => cancelAnimationFrame(frame)
      return size('auto')
    }
    if (opening === 'instant') {
      finishAnimations(element)
      size('auto')
      return panel.settled(true)
    }
    element.hidden = false
    setOpenAttrs(element, true)
    cancel = enterTransition(element, () => {
      size('auto')
      panel.settled(true)
    })
    size(`${element.scrollHeight}px`, `${element.scrollWidth}px`)
  }

  const close = () => {
    cancel()
    if (element.contains(deepActiveElement(element.ownerDocument))) {
      const trigger = panel.trigger()
      if (trigger) focusByKit(trigger)
    }
    if (!panel.isExiting()) {
      size('0px')
      return panel.settled(false)
    }
    setOpenAttrs(element, false)
    leave()
  }
  const leave = () => {
    const { height, width } = getComputedStyle(element)
    let hasLeft = false
    size(height, width)
    // The transition needs a start that the browser has seen.
    element.getBoundingClientRect()
    const cancelExit = exitThen(element, () => {
      hasLeft = true
      size('0px')
      panel.exited()
      panel.settled(false)
    })
    if (hasLeft) return
    // What closes the panel may also change what is in it.
    const { scrollHeight } = element
    const timer = setTimeout(() => {
      if (hasLeft || element.scrollHeight === scrollHeight) return
      cancelExit()
      size('auto')
      leave()
    })
    cancel = () => {
      clearTimeout(timer)
      cancelExit()
    }
  }

  if (wasOpen) open()
  else size('0px')
  const unsubscribe = panel.subscribe(() => {
    findable.check()
    const isOpen = panel.isOpen()
    if (isOpen === wasOpen) return
    wasOpen = isOpen
    if (isOpen) open()
    else close()
  })
  return () => {
    cancel()
    findable()
    unsubscribe()
  }
}

function finishAnimations(element: HTMLElement) {
  for (const animation of element.getAnimations()) {
    if (animation.effect?.getComputedTiming().endTime !== Infinity) animation.finish()
  }
}
