import { prefersReducedMotion } from '#kit/core/input/page.ts'
import type { SettleEffect } from './sheet-gesture-state.ts'
import { settleTime, springEasing, springMotion, supportsLinearEasing } from './spring.ts'

/** A sheet's way from one extent to another. */
export type Glide = {
  readonly from: number
  readonly to: number
  readonly duration: number
  /** Where the element stands meanwhile: at the end of the way, or where it is seen to appear or to fade. */
  readonly place: number
  readonly isFade: boolean
  readonly easing: () => string
  readonly extentAt: (elapsed: number) => number
}

/** How long the animation of an opening sheet waits at most for the page to render the sheet's content. */
const OPENING_DELAY_MS = 1000
const FRAME_MS = 1000 / 60
const REDUCED_MS = 200
const FADE_MS = 150
const REDUCED_EASING = 'cubic-bezier(0.33, 1, 0.68, 1)'

/** A spring, or what people see instead who want little motion: a sheet that opens or closes then fades. */
export const planGlide = (way: Omit<SettleEffect, 'type'>, closed: number): Glide =>
  prefersReducedMotion() ? reducedGlide(way.from, way.to, closed) : springGlide(way)

/** Moves the element by the `translate` that the function gives for each extent. */
export function playGlide(
  element: HTMLElement,
  { from, to, duration, isFade, easing, extentAt }: Glide,
  translateAt: (extent: number) => string,
  fill: FillMode,
): Animation {
  if (isFade)
    return element.animate({ opacity: to > from ? [0, 1] : [1, 0] }, { duration, easing: easing(), fill: 'both' })
  // An easing can't say how the sheet leaves a place and comes back to it.
  if (Math.abs(to - from) >= 1 && supportsLinearEasing()) {
    return element.animate({ translate: [translateAt(from), translateAt(to)] }, { duration, easing: easing(), fill })
  }
  const frames = Array.from({ length: Math.ceil(duration / FRAME_MS) }, (_, frame) => frame * FRAME_MS)
  const steps = frames.map(time => ({ offset: time / duration, translate: translateAt(extentAt(time)) }))
  return element.animate([...steps, { offset: 1, translate: translateAt(to) }], { duration, fill })
}

/** A start so late that the page can render the sheet first. */
export const openingStart = (): number => performance.now() + OPENING_DELAY_MS

/** Calls the function with the time of the second frame from now; the result cancels that. */
export function onSecondFrame(work: (time: number) => void): () => void {
  let frame = requestAnimationFrame(() => {
    frame = requestAnimationFrame(work)
  })
  return () => cancelAnimationFrame(frame)
}

function springGlide({ from, to, velocity, response, dampingRatio }: Omit<SettleEffect, 'type'>): Glide {
  const spring = springMotion(response, dampingRatio, from - to, velocity)
  const duration = settleTime(spring)
  return {
    from,
    to,
    duration,
    place: to,
    isFade: false,
    easing: () => springEasing(spring, from, to, duration),
    extentAt: elapsed => to + spring.position(elapsed),
  }
}

function reducedGlide(from: number, to: number, closed: number): Glide {
  const isFade = from === closed || to === closed
  const duration = isFade ? FADE_MS : REDUCED_MS
  return {
    from,
    to,
    duration,
    place: isFade ? Math.max(from, to) : to,
    isFade,
    easing: () => REDUCED_EASING,
    extentAt: elapsed => from + (to - from) * (1 - (1 - Math.min(1, elapsed / duration)) ** 3),
  }
}
