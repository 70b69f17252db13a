import { shallowEqual } from '#kit/core/state/equality.ts'
import type { Anchor } from './anchor-box.ts'
import { registerRoomProperties } from './room-properties.ts'
import { type PlacementOptions, placementSettings, type PlacementSettings } from './placement-options.ts'
import { PopupPlacer } from './popup-placer.ts'
import { watchLayout } from './watch-layout.ts'

/** After so many frames without a change the popup rests. */
const STILL_FRAMES = 3
/** Some moves give no sign. */
const CHECK_MS = 500

/** Ends the placement when it is called. */
export type Positioning = (() => void) & {
  /** Places the popup again if its options have changed. */
  readonly follow: () => void
  /** Places the popup now, as if for the first time. */
  readonly place: () => void
}

/** Keeps an open popup beside its anchor, wherever that moves. */
export function positionPopup(
  anchoredTo: Anchor | (() => Anchor | null | undefined),
  popup: HTMLElement,
  options: PlacementOptions | (() => PlacementOptions),
  onAnchorHidden: () => void,
): Positioning {
  const placer = new PopupPlacer(popup, onAnchorHidden)
  let isStopped = false
  let frame: number | undefined
  let stillFrames = 0
  let settings: PlacementSettings | undefined

  const readSettings = () => placementSettings(typeof options === 'function' ? options() : options)
  const place = () => {
    const anchor = typeof anchoredTo === 'function' ? anchoredTo() : anchoredTo
    if (isStopped || !anchor) return false
    if (anchor instanceof Element) layout.watchAnchor(anchor)
    // Nothing tells when a caret moves.
    else if ('getBoundingClientRect' in anchor) request()
    settings = readSettings()
    return placer.place(anchor, settings)
  }
  const request = () => {
    if (!isStopped) frame ??= requestAnimationFrame(onFrame)
  }
  const onFrame = () => {
    frame = undefined
    stillFrames = place() ? 0 : stillFrames + 1
    if (stillFrames < STILL_FRAMES) request()
  }
  const settle = () => {
    stillFrames = 0
    request()
  }

  const layout = watchLayout(popup, settle)
  const timer = setInterval(() => {
    if (frame === undefined && place()) settle()
  }, CHECK_MS)
  registerRoomProperties()
  place()
  settle()

  const stop = () => {
    if (isStopped) return
    isStopped = true
    clearInterval(timer)
    if (frame !== undefined) cancelAnimationFrame(frame)
    layout.stop()
    placer.stop()
  }
  return Object.assign(stop, {
    follow: () => {
      if (!settings || !shallowEqual(settings, readSettings())) settle()
    },
    place: () => {
      placer.forget()
      place()
      settle()
    },
  })
}
