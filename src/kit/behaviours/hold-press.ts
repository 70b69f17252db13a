type Timer = ReturnType<typeof setTimeout>

export type HoldInfo = {
  /** The press. */
  readonly event: PointerEvent | KeyboardEvent
  /** The pointer's type, or "keyboard". */
  readonly input: string
}
export type HoldEnd = {
  readonly event: Event
  readonly input: string
  readonly held: boolean
  readonly canceled: boolean
}
export type HoldCallbacks = {
  /** Milliseconds between further calls of `onHold`; without it there is one. */
  readonly repeat?: number
  readonly disabled?: () => boolean
  /** False refuses the press. */
  readonly onPress?: (info: HoldInfo) => boolean | void
  /** False ends the repetition. */
  readonly onHold?: (info: HoldInfo & { readonly count: number }) => boolean | void
  readonly onEnd?: (end: HoldEnd) => void
}
type Running = HoldInfo & {
  held: boolean
  timer: Timer | undefined
  readonly listening: AbortController
  readonly settle: (end: HoldEnd) => void
}

/** The one press of an element that may be under way, and what it shows on the element. */
export function createHoldPress(element: HTMLElement, delay: number, callbacks: HoldCallbacks) {
  const { repeat, disabled, onPress, onHold, onEnd } = callbacks
  const document = element.ownerDocument
  let running: Running | undefined

  const hold = (press: Running, count: number) => {
    if (disabled?.()) return
    press.held = true
    element.setAttribute('data-held', '')
    const goesOn = onHold?.({ event: press.event, input: press.input, count }) !== false
    if (goesOn && repeat !== undefined && press === running) press.timer = setTimeout(hold, repeat, press, count + 1)
  }
  /** Ends it without a word. */
  const drop = () => {
    clearTimeout(running?.timer)
    running?.listening.abort()
    running = undefined
    element.removeAttribute('data-holding')
    element.removeAttribute('data-held')
  }
  const end = (event: Event, canceled: boolean) => {
    if (!running) return
    const { input, held, settle } = running
    const ended = { event, input, held, canceled }
    drop()
    onEnd?.(ended)
    settle(ended)
  }
  const cancel = (event: Event) => end(event, true)
  const cancelOnEscape = (event: KeyboardEvent) => {
    if (event.key !== 'Escape') return
    event.preventDefault()
    event.stopPropagation()
    cancel(event)
  }

  return {
    /** Gives the signal for what listens during the press; nothing when it is refused. `settle` runs at its end. */
    begin: (info: HoldInfo, settle: (end: HoldEnd) => void): AbortSignal | undefined => {
      if (running || disabled?.() || onPress?.(info) === false) return undefined
      const listening = new AbortController()
      const { signal } = listening
      const press: Running = { ...info, held: false, timer: undefined, listening, settle }
      press.timer = setTimeout(hold, delay, press, 1)
      running = press
      element.setAttribute('data-holding', '')
      element.addEventListener('blur', cancel, { signal })
      document.defaultView?.addEventListener('blur', cancel, { signal })
      document.addEventListener('keydown', cancelOnEscape, { capture: true, signal })
      return signal
    },
    end,
    drop,
    running: () => running,
  }
}
export type HoldPress = ReturnType<typeof createHoldPress>
