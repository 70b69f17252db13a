import { afterNextFrame } from '#kit/core/state/later.ts'
import { holdInert } from './inert-outside.ts'
import { waitForAnimations } from './wait-for-animations.ts'

/** Lets the element appear by the page's transitions from `data-starting-style`. The result calls it off. */
export const enterTransition = (element: HTMLElement, done?: () => void): (() => void) => enter(element, false, done)

/** The same for an element that was just made: nothing of it moves yet. */
export const enterFresh = (element: HTMLElement, done?: () => void): (() => void) => enter(element, true, done)

function enter(element: HTMLElement, isFresh: boolean, done?: () => void): () => void {
  keptExits.get(element)?.()
  const earlier = isFresh ? [] : transitionsIn(element)
  element.setAttribute('data-starting-style', '')
  // An element that still leaves turns back where it is; any other one jumps to its starting style.
  if (!earlier.some(transition => targetOf(transition) === element)) {
    for (const transition of transitionsIn(element)) {
      if (!earlier.some(other => isSameProperty(other, transition))) transition.finish()
    }
  }
  let stopWaiting = () => {}
  const cancelFrame = afterNextFrame(() => {
    element.removeAttribute('data-starting-style')
    if (done) stopWaiting = waitForAnimations(element, done)
  })
  return () => {
    cancelFrame()
    stopWaiting()
    element.removeAttribute('data-starting-style')
  }
}

const transitionsIn = (element: HTMLElement) =>
  element.getAnimations({ subtree: true }).filter(animation => animation instanceof CSSTransition)

const effectOf = ({ effect }: Animation) => (effect instanceof KeyframeEffect ? effect : undefined)
const targetOf = (animation: Animation) => effectOf(animation)?.target

const isSameProperty = (one: CSSTransition, other: CSSTransition) =>
  one.transitionProperty === other.transitionProperty &&
  targetOf(one) === targetOf(other) &&
  effectOf(one)?.pseudoElement === effectOf(other)?.pseudoElement

/** Ends an exit: at once, or two frames later, so that the page can first take the element away. */
export type FinishExit = (keep: boolean) => void

/** Exits whose elements keep their look for two frames more, with what ends them. */
const keptExits = new WeakMap<Element, () => void>()

/**
 * Lets the element disappear by the page's transitions to `data-ending-style`, inert meanwhile. Then the callback ends
 * the exit; it learns whether that took longer than this call. The result ends the exit at once.
 */
export function exitTransition(
  element: HTMLElement,
  callback: (finish: FinishExit, isLate: boolean) => void,
): () => void {
  keptExits.get(element)?.()
  element.removeAttribute('data-starting-style')
  element.setAttribute('data-ending-style', '')

  let releaseInert = () => {}
  let hasReturned = false
  let hasEnded = false
  let cancelFrames = () => {}
  const end = () => {
    if (hasEnded) return
    hasEnded = true
    cancelFrames()
    if (keptExits.get(element) === end) keptExits.delete(element)
    element.removeAttribute('data-ending-style')
    releaseInert()
  }
  const finish: FinishExit = keep => {
    if (!keep) return end()
    keptExits.set(element, end)
    cancelFrames = afterTwoFrames(end)
  }
  const stopWaiting = waitForAnimations(element, () => callback(finish, hasReturned))
  hasReturned = true
  // An exit without transitions is over by now, unless it waits for that of another element.
  if (!hasEnded) releaseInert = holdInert(element)
  return () => {
    stopWaiting()
    end()
  }
}

/** Exits, then calls the function. */
export const exitThen = (element: HTMLElement, done: () => void): (() => void) => exitTogether([element], done)

/** Exits several elements, such as a popup and its backdrop, and calls the function when the last one is done. */
export function exitTogether(elements: readonly HTMLElement[], done: () => void): () => void {
  const finishes: FinishExit[] = []
  let isAnyLate = false
  const cancels = elements.map(element =>
    exitTransition(element, (finish, isLate) => {
      finishes.push(finish)
      isAnyLate ||= isLate
      if (finishes.length < elements.length) return
      for (const finishOne of finishes) finishOne(isAnyLate)
      done()
    }),
  )
  return () => cancels.forEach(cancel => cancel())
}

function afterTwoFrames(work: () => void): () => void {
  let frame = requestAnimationFrame(() => {
    frame = requestAnimationFrame(work)
  })
  return () => cancelAnimationFrame(frame)
}
