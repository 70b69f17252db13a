import { afterFirstPaint } from '#kit/core/state/later.ts'
import type { SheetMotion } from './sheet-driver.ts'
import { progressEasings, type SheetProgress, sheetProgress, type SheetScale } from './sheet-progress.ts'
import { supportsLinearEasing } from './spring.ts'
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
const MEASURES = ['progress', 'dim', 'expand'] as const
const APPEAR: Keyframe[] = [{ opacity: 0 }, { opacity: 1 }]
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
export function createSheetVariables(followers: Followers) {
  const { sheet, backdrop, dimmed, outlets, ancestors, themeColor } = followers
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
  /** Puts everything where the sheet is: while it is dragged, and with `rest` once it is there. */
  const apply = (extent: number, { rest = false } = {}) => {
    stop()
    const values = sheetProgress(extent, scale)
    const { dim, progress, expand } = values
    const dimming = backdrop()
    if (dimming) write(dimming, 'opacity', dim)
    if (dimmed) {
      backdropScrubber ??= pausedAnimation(dimmed, APPEAR, '::backdrop')
      backdropScrubber.currentTime = dim * SCRUBBED_MS
    }
    for (const element of [sheet, ...outlets().map(outlet => outlet.element)]) {
      for (const by of MEASURES) write(element, PROPERTIES[by], values[by])
    }
    ancestors().forEach((element, index) => write(element, STACK, index + progress))
    for (const { element, keyframes } of outlets()) if (keyframes) commitKeyframes(element, keyframes, expand)
    if (rest) themeColor()?.write(dim)
  }
  const play = (motion: SheetMotion) => {
    // What the animations leave when they are over.
    if (motion.type === 'settle') apply(motion.extentAt(motion.duration), { rest: true })
    if (!supportsLinearEasing()) return
    stop()
    const easings = progressEasings(motion, scale)
    const timing = motion.type === 'settle' ? { duration: Math.max(1, motion.duration) } : { timeline: motion.timeline }
    const own = tracksOf(followers).map(({ element, keyframes, by, pseudoElement }) =>
      element.animate(keyframes, { ...timing, fill: 'both', easing: easings[by], pseudoElement }),
    )
    running = own
    const [first] = own
    if (motion.type !== 'settle' || !first) return
    for (const animation of own) animation.startTime = motion.startTime
    // Another motion may have begun with the end of this one.
    first.onfinish = () => running === own && stop()
  }

  return {
    configure: (next: SheetScale) => {
      scale = next
    },
    apply,
    play,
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

type Track = {
  readonly element: HTMLElement
  readonly keyframes: Keyframe[]
  readonly by: keyof SheetProgress
  readonly pseudoElement?: string
}

/** What moves from where to where while a measure goes from 0 to 1. */
function tracksOf({ sheet, backdrop, dimmed, outlets, ancestors }: Followers): readonly Track[] {
  const dimming = backdrop()
  const measured = [sheet, ...outlets().map(outlet => outlet.element)]
  return [
    ...(dimming ? [{ element: dimming, keyframes: APPEAR, by: 'dim' } as const] : []),
    ...(dimmed ? [{ element: dimmed, keyframes: APPEAR, by: 'dim', pseudoElement: '::backdrop' } as const] : []),
    ...measured.flatMap(element => MEASURES.map(by => ({ element, keyframes: rising(PROPERTIES[by], 0), by }))),
    ...ancestors().map((element, index) => ({ element, keyframes: rising(STACK, index), by: 'progress' }) as const),
    ...outlets().flatMap(({ element, keyframes }) =>
      keyframes ? [{ element, keyframes, by: 'expand' } as const] : [],
    ),
  ]
}

const rising = (property: string, from: number): Keyframe[] => [{ [property]: from }, { [property]: from + 1 }]

function pausedAnimation(element: HTMLElement, keyframes: Keyframe[], pseudoElement?: string): Animation {
  const animation = element.animate(keyframes, { duration: SCRUBBED_MS, fill: 'both', pseudoElement })
  animation.pause()
  return animation
}

/** Gives the element the styles at a part of its keyframes. */
function commitKeyframes(element: HTMLElement, keyframes: Keyframe[], part: number) {
  const scrubber = pausedAnimation(element, keyframes)
  scrubber.currentTime = part * SCRUBBED_MS
  scrubber.commitStyles()
  scrubber.cancel()
}
