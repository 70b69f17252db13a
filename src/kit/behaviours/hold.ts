import { withSource } from '#kit/core/state/change-source.ts'
import { setStyleProperty } from '#kit/core/parts/style-property.ts'
import { createHoldPress, type HoldCallbacks, type HoldPress } from './hold-press.ts'
import { onLostTouch } from './lost-touch.ts'
import { isReleasedMouse, isSecondaryPointer } from './pointer-drag.ts'
import { suppressClick } from './suppress-click.ts'

export type HoldOptions = HoldCallbacks & {
  /** Milliseconds until a press is a hold. */
  readonly delay?: number
  /** How many pixels the pointer may move until then. */
  readonly tolerance?: number
  readonly keys?: readonly string[]
}

/** Lets the element be pressed and held, with a pointer or a key. The result ends that. */
export function attachHold(element: HTMLElement, options: HoldOptions): () => void {
  const { delay = 500, tolerance = 10, keys = [' ', 'Enter'], ...callbacks } = options
  const press = createHoldPress(element, delay, callbacks)
  const restoreStyles = [
    setStyleProperty(element, '--hold-delay', `${delay}ms`),
    setStyleProperty(element, '-webkit-touch-callout', 'none'),
  ]
  const attached = new AbortController()
  const { signal } = attached
  element.addEventListener('pointerdown', down => beginByPointer(element, press, down, tolerance), { signal })
  element.addEventListener('keydown', down => beginByKey(element, press, down, keys), { signal })
  return () => {
    attached.abort()
    press.drop()
    restoreStyles.forEach(restore => restore())
  }
}

function beginByPointer(element: HTMLElement, press: HoldPress, down: PointerEvent, tolerance: number) {
  if (down.button !== 0 || isSecondaryPointer(down) || down.defaultPrevented) return
  const document = element.ownerDocument
  const { pointerId, pointerType } = down
  const signal = press.begin({ event: down, input: pointerType || 'mouse' }, ({ event, held, canceled }) => {
    if (event.type.endsWith('cancel') || !(held || canceled)) return
    const isReleased = event.type === 'pointerup' || event.type === 'touchend'
    suppressClick(document, !isReleased, pointerId)
  })
  if (!signal) return

  const follow = (type: 'pointermove' | 'pointerup' | 'pointercancel', listener: (event: PointerEvent) => void) =>
    document.addEventListener(type, event => event.pointerId === pointerId && listener(event), { signal })
  follow('pointerup', event => press.end(event, false))
  follow('pointercancel', event => press.end(event, true))
  onLostTouch(down, event => press.end(event, event.type !== 'touchend'), signal)
  follow('pointermove', event => {
    if (isReleasedMouse(event)) return press.end(event, false)
    const distance = Math.hypot(event.clientX - down.clientX, event.clientY - down.clientY)
    if (distance > tolerance && !press.running()?.held) press.end(event, true)
  })
  // A long touch would open the browser's menu, or drag a link.
  if (pointerType === 'touch' || pointerType === 'pen') {
    for (const type of ['contextmenu', 'dragstart'])
      element.addEventListener(type, event => event.preventDefault(), { capture: true, signal })
  }
}

function beginByKey(element: HTMLElement, press: HoldPress, down: KeyboardEvent, keys: readonly string[]) {
  const { key } = down
  const running = press.running()?.event
  if (down.repeat) {
    if (running && 'key' in running && running.key === key) down.preventDefault()
    return
  }
  if (down.target !== element || !keys.includes(key) || down.defaultPrevented) return
  if (down.altKey || down.ctrlKey || down.metaKey) return
  down.preventDefault()
  const signal = press.begin({ event: down, input: 'keyboard' }, ({ held, canceled }) => {
    if (canceled) swallowKey(element, key)
    else if (!held) withSource('keyboard', () => element.click())
  })
  if (!signal) return
  const onKeyUp = (event: KeyboardEvent) => {
    if (event.key !== key) return
    event.preventDefault()
    press.end(event, false)
  }
  element.addEventListener('keyup', onKeyUp, { signal })
}

/** The rest of a press that was called off must not click the element. */
function swallowKey(element: HTMLElement, key: string) {
  if (element.ownerDocument.activeElement !== element) return
  const listening = new AbortController()
  const { signal } = listening
  const swallow = (event: KeyboardEvent) => {
    if (event.key !== key) return
    event.preventDefault()
    if (event.type === 'keyup') listening.abort()
  }
  element.addEventListener('keydown', swallow, { capture: true, signal })
  element.addEventListener('keyup', swallow, { signal })
  element.addEventListener('blur', () => listening.abort(), { signal })
}
