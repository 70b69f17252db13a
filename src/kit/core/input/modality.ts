import type { ChangeSource } from '../state/change-source.ts'
import { startHeldKeys } from './held-keys.ts'
import { containsComposed } from './page.ts'

type PointerKind = 'mouse' | 'touch' | 'pen' | 'virtual'

const MODIFIERS = new Set(['Meta', 'Control', 'Alt', 'Shift'])

let isListening = false
let last: 'keyboard' | 'pointer' = 'pointer'
let pointer: PointerKind = 'mouse'
/** Where Enter or Space was pressed or released in this task: a click without a count is theirs. */
let keyTarget: Node | undefined
let hasJustPressed = false
let pointed: EventTarget | null = null
let pointedBeforeKey: EventTarget | null = null
let isWindowBlurred = false
let isKitFocusing = false

/** Follows how the person uses the page, from the first call on. */
export function startModality() {
  if (isListening || typeof document === 'undefined') return
  isListening = true
  startHeldKeys()
  const capture = { capture: true, passive: true }
  document.addEventListener('keydown', noteKeyDown, capture)
  document.addEventListener('keyup', noteKeyTarget, capture)
  document.addEventListener('pointerdown', notePointerDown, capture)
  document.addEventListener('touchstart', noteTouch, capture)
  window.addEventListener('blur', event => {
    if (event.target === window) isWindowBlurred = true
  })
}

/** Whether focus should show a keyboard focus ring now. */
export function isFocusVisible(): boolean {
  startModality()
  return last === 'keyboard' && !isKitFocusing && !isWindowBlurred
}

/** What a pointer pressed right before the key that is being pressed now. */
export function lastPointed(): EventTarget | null {
  startModality()
  return pointedBeforeKey
}

/** Moves focus without scrolling, and not as a person with a keyboard does. */
export function focusByKit(element: HTMLElement) {
  const outer = isKitFocusing
  isKitFocusing = true
  try {
    element.focus({ preventScroll: true })
  } finally {
    isKitFocusing = outer
  }
}

/** Who an event stands for. */
export function eventInputType(event?: Event): Exclude<ChangeSource, 'agent'> {
  startModality()
  if (!event) return last === 'keyboard' ? 'keyboard' : pointer
  if (!event.isTrusted) return 'programmatic'
  if (event.type.startsWith('key')) return 'keyboard'
  if (event.type.startsWith('touch')) return 'touch'
  if (!isMouseEvent(event)) return eventInputType()
  if (event.type === 'click') return event.detail > 0 ? pointer : typeOfUncounted(event)
  const pointerType = 'pointerType' in event ? event.pointerType : undefined
  if (!isPointerKind(pointerType)) return pointer
  return looksVirtual(event as PointerEvent) ? 'virtual' : pointerType
}

const isMouseEvent = (event: Event): event is MouseEvent => 'button' in event

const typeOfUncounted = ({ target }: MouseEvent) =>
  keyTarget && target instanceof Node && containsComposed(keyTarget, target) ? 'keyboard' : 'virtual'

const isPointerKind = (type: unknown): type is 'mouse' | 'touch' | 'pen' =>
  type === 'mouse' || type === 'touch' || type === 'pen'

/** Assistive technology presses without size or pressure. A mouse has no pressure either, except while it presses. */
function looksVirtual({ type, pointerType, width, height, pressure, detail }: PointerEvent) {
  if (type === 'pointermove' || pressure > 0) return false
  if (width === 0 && height === 0) return true
  return type === 'pointerdown' && pointerType === 'mouse' && width === 1 && height === 1 && detail === 0
}

function noteKeyDown(event: KeyboardEvent) {
  noteKeyTarget(event)
  isWindowBlurred = false
  if (!MODIFIERS.has(event.key)) {
    pointedBeforeKey = pointed
    pointed = null
  }
  const isShortcut = event.metaKey || event.ctrlKey || event.altKey || MODIFIERS.has(event.key)
  if (!isShortcut || event.key === 'Tab') last = 'keyboard'
}

function noteKeyTarget({ key, target }: KeyboardEvent) {
  if ((key !== 'Enter' && key !== ' ') || !(target instanceof Node)) return
  keyTarget = target
  setTimeout(() => {
    keyTarget = undefined
  })
}

function notePointerDown(event: PointerEvent) {
  last = 'pointer'
  pointed = event.target
  isWindowBlurred = false
  const { pointerType } = event
  pointer = looksVirtual(event) ? 'virtual' : pointerType === 'touch' || pointerType === 'pen' ? pointerType : 'mouse'
  hasJustPressed = true
  setTimeout(() => {
    hasJustPressed = false
  })
}

function noteTouch() {
  last = 'pointer'
  isWindowBlurred = false
  if (!hasJustPressed) pointer = 'touch'
}
