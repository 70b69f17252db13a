import { afterFirstPaint } from '#kit/core/later.ts'
import type { SheetMotion } from './sheet-driver.ts'
import { type SheetProgress, sheetProgress, type SheetScale } from './sheet-progress.ts'
import { linearEasing, supportsLinearEasing } from './spring.ts'
import type { ThemeColorDimmer } from './theme-color.ts'

/** An element that follows the sheet: it gets the same custom properties, and moves through its keyframes. */
export type SheetOutlet = {
  readonly element: HTMLElement
  /** From the second largest snap point to the largest one. */
  readonly keyframes?: Keyframe[]
}
type Followers = {
  readonly sheet: HTMLElement
  readonly backdrop: () => HTMLElement | null | undefined
  /** The element whose `::backdrop` dims the page. */
  readonly dimmed: HTMLElement | undefined
  readonly outlets: () => readonly SheetOutlet[]
  /** The sheets that this one lies on, the nearest first. */
  readonly ancestors: () => readonly HTMLElement[]
  readonly themeColor: () => ThemeColorDimmer | undefined
}
export type SheetVariables = ReturnType<typeof createSheetVariables>

const PROPERTIES = {
  progress: '--drawer-progress',
  dim: '--drawer-dim',
  expand: '--drawer-expand',
} as const
const STACK = '--drawer-stack'
const FRAME_MS = 1000 / 60
const TIMELINE_STEPS = 60
/** How long a paused animation lasts that is only ever set to a place. */
const SCRUBBED_MS = 1000

let isRegistered = false

/** Makes the custom properties of sheets numbers that can be animated, before the first sheet needs them. */
export const prepareVariables = () => afterFirstPaint(registerVariables)

function registerVariables() {
  if (isRegistered || !('registerProperty' in CSS)) return
  isRegistered = true
  for (const name of [...Object.values(PROPERTIES), STACK]) {
    try {
      CSS.registerProperty({ name, syntax: '<number>', inherits: false, initialValue: '0' })
    } catch {
      // Another copy of the kit, or the page, registered it.
    }
  }
}

/** Writes how far a sheet is in where pages can style by it; moves of the browser's own play without a script. */
export function createSheetVariables({ sheet, backdrop, dimmed, outlets, ancestors, themeColor }: Followers) {
  let scale: SheetScale = { snapExtents: [1], undimmedIndex: -1 }
  let running: readonly Animation[] = []
  let backdropScrubber: Animation | undefined
  /** What has to be taken back in the end. */
  const written = new Map<HTMLElement, Set<string>>()
  registerVariables()

  const write = (element: HTMLElement, property: string, value: number) => {
    element.style.setProperty(property, String(value))
    written.set(element, (written.get(element) ?? new Set()).add(property))
  }
  const stop = () => {
    for (const animation of running) animation.cancel()
    running = []
  }
  const show = ({ dim, progress, expand }: SheetProgress) => {
    const dimming = backdrop()
    if (dimming) write(dimming, 'opacity', dim)
    if (dimmed) {
      backdropScrubber ??= pausedAt(dimmed, [{ opacity: 0 }, { opacity: 1 }], '::backdrop')
      backdropScrubber.currentTime = dim * SCRUBBED_MS
    }
    for (const element of [sheet, ...outlets().map(outlet => outlet.element)]) {
      write(element, PROPERTIES.dim, dim)
      write(element, PROPERTIES.progress, progress)
      write(element, PROPERTIES.expand, expand)
    }
    ancestors().forEach((element, index) => write(element, STACK, index + progress))
    for (const { element, keyframes } of outlets()) if (keyframes) commitKeyframes(element, keyframes, expand)
  }
  /** Puts everything where the sheet is, once it is there or while it is dragged. */
  const apply = (extent: number, { rest = false } = {}) => {
    stop()
    const values = sheetProgress(extent, scale)
    show(values)
    if (rest) themeColor()?.write(values.dim)
  }

  return {
    configure: (next: SheetScale) => {
      scale = next
    },
    apply,
    play: (motion: SheetMotion) => {
      const isSettle = motion.type === 'settle'
      if (isSettle) apply(motion.extentAt(motion.duration), { rest: true })
      if (!supportsLinearEasing()) return
      stop()
      const steps = isSettle ? Math.max(1, Math.round(motion.duration / FRAME_MS)) : TIMELINE_STEPS
      const length = isSettle ? motion.duration : 1
      const samples = Array.from({ length: steps + 1 }, (_, step) =>
        sheetProgress(motion.extentAt((step / steps) * length), scale),
      )
      const timing = isSettle ? { duration: Math.max(1, motion.duration) } : { timeline: motion.timeline }
      const animate = (element: HTMLElement, keyframes: Keyframe[], by: keyof SheetProgress, pseudoElement?: string) =>
        element.animate(keyframes, {
          ...timing,
          fill: 'both',
          easing: linearEasing(samples.map(sample => sample[by])),
          pseudoElement,
        })
      const appear = [{ opacity: 0 }, { opacity: 1 }]
      const dimming = backdrop()
      const own = [
        ...(dimming ? [animate(dimming, appear, 'dim')] : []),
        ...(dimmed ? [animate(dimmed, appear, 'dim', '::backdrop')] : []),
        ...[sheet, ...outlets().map(outlet => outlet.element)].flatMap(element =>
          (['dim', 'progress', 'expand'] as const).map(by => animate(element, rising(PROPERTIES[by], 0), by)),
        ),
        ...ancestors().map((element, index) => animate(element, rising(STACK, index), 'progress')),
        ...outlets().flatMap(({ element, keyframes }) => (keyframes ? [animate(element, keyframes, 'expand')] : [])),
      ]
      running = own
      if (!isSettle) return
      for (const animation of own) animation.startTime = motion.startTime
      const [first] = own
      // Another motion may have begun with the end of this one.
      if (first) first.onfinish = () => running === own && stop()
    },
    /** The running motion starts at another time. */
    sync: (time: number) => {
      for (const animation of running) animation.startTime = time
    },
    destroy: () => {
      stop()
      backdropScrubber?.cancel()
      for (const [element, properties] of written) {
        for (const property of properties) element.style.removeProperty(property)
      }
    },
  }
}

const rising = (property: string, from: number): Keyframe[] => [{ [property]: from }, { [property]: from + 1 }]

function pausedAt(element: HTMLElement, keyframes: Keyframe[], pseudoElement?: string): Animation {
  const animation = element.animate(keyframes, { duration: SCRUBBED_MS, fill: 'both', pseudoElement })
  animation.pause()
  return animation
}

/** Gives the element the styles at a part of its keyframes. */
function commitKeyframes(element: HTMLElement, keyframes: Keyframe[], part: number) {
  const scrubber = pausedAt(element, keyframes)
  scrubber.currentTime = part * SCRUBBED_MS
  scrubber.commitStyles()
  scrubber.cancel()
}
