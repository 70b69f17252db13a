import { isIOS } from '#kit/core/input/page.ts'
import { setStyleProperty } from '#kit/core/parts/style-property.ts'
import { onSecondFrame, openingStart, planGlide, playGlide } from './glide.ts'
import type { SheetDriverContext } from './sheet-driver.ts'
import { closedExtent, translateBy } from './sheet-side.ts'
import type { SnapTrack } from './snap-track.ts'

const CLOSED = closedExtent('bottom')

type Run = {
  readonly animation: Animation
  readonly to: number
  readonly startTime: number
  readonly extentAt: (elapsed: number) => number
}

/** Moves a sheet on its track by an animation; what is scrolled meanwhile doesn't count. */
export class TrackRun {
  readonly #context: SheetDriverContext
  readonly #track: SnapTrack
  #run: Run | undefined
  #onEnd = () => {}
  /** Keeps a closed sheet out of sight until it opens again. */
  #hidden: Animation | undefined
  #cancelStart: (() => void) | undefined

  constructor(context: SheetDriverContext, track: SnapTrack) {
    this.#context = context
    this.#track = track
  }

  get isRunning(): boolean {
    return this.#run !== undefined
  }

  /** What is seen of the sheet now. */
  get extent(): number {
    const run = this.#run
    return run ? run.extentAt(Math.max(0, performance.now() - run.startTime)) : this.#track.extent
  }

  /** Brings the sheet in from below the window, once the page has rendered it. */
  open(to: number, onEnd: () => void) {
    this.start(CLOSED, to, onEnd, openingStart())
    this.#cancelStart = onSecondFrame(time => {
      const run = this.#run
      if (!run) return
      run.animation.startTime = time
      this.#run = { ...run, startTime: time }
      this.#context.onMotionStart(time)
    })
  }

  close(onEnd: () => void) {
    this.start(this.extent, CLOSED, onEnd)
  }

  start(from: number, to: number, onEnd: () => void, startTime = performance.now()) {
    this.stop()
    this.#onEnd = onEnd
    this.#launch(from, to, startTime)
  }

  /** Goes elsewhere from where the sheet is, and is still the same run. */
  redirect(from: number, to: number) {
    const run = this.#run
    if (!run) return
    run.animation.cancel()
    this.#launch(from, to, Math.max(run.startTime, performance.now()))
  }

  goesTo(extent: number): boolean {
    return this.#run?.to === extent
  }

  stop() {
    this.#cancelStart?.()
    this.#cancelStart = undefined
    this.#hidden?.cancel()
    this.#hidden = undefined
    this.#run?.animation.cancel()
    this.#run = undefined
  }

  #launch(from: number, to: number, startTime: number) {
    const { config, sheet, onMotion } = this.#context
    const { response, dampingRatio } = config().physics
    const glide = planGlide({ from, to, velocity: 0, response, dampingRatio }, CLOSED)
    const { extentAt } = glide
    const duration = Math.max(1, glide.duration)
    const place = Math.max(this.#track.origin, glide.place)
    this.#track.scrollTo(place)
    const animation = playGlide(sheet, { ...glide, duration }, extent => translateBy('bottom', place - extent), 'both')
    animation.startTime = startTime
    animation.onfinish = () => this.#finish(animation)
    this.#run = { animation, to, startTime, extentAt }
    onMotion({ type: 'settle', extentAt, startTime, duration })
  }

  #finish(animation: Animation) {
    const run = this.#run
    if (run?.animation !== animation) return
    this.#run = undefined
    if (run.to === CLOSED) this.#hidden = animation
    else animation.cancel()
    this.#onEnd()
    if (isIOS()) renewScrollHeight(this.#context)
  }
}

/** After an animation, browsers on iOS keep the old scroll height until the content changes its size. */
function renewScrollHeight({ host, sheet }: SheetDriverContext) {
  const restore = setStyleProperty(sheet, 'min-height', `${sheet.offsetHeight + 1}px`)
  host.getBoundingClientRect()
  restore()
}
