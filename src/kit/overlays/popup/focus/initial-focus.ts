import { focusByKit } from '#kit/core/input/modality.ts'
import { containsComposed, deepActiveElement } from '#kit/core/input/page.ts'
import { keptField } from '#src/lib/kept-field.ts'
import type { PopupOpener } from '../popup-controller-options.ts'

type MaybeElement = HTMLElement | null | undefined
type FocusRequest = {
  /** What suits best to be focused inside. */
  readonly getTarget?: () => MaybeElement
  /** The page chose that itself. */
  readonly isChosen?: boolean
  readonly isOpen: () => boolean
}

/** Moves the focus into a popup, once for each time that it opens and as it was opened. */
export class InitialFocus {
  opener: PopupOpener
  isPending: boolean
  readonly #focusOnMount: boolean
  #eventType: string | undefined

  constructor(isOpen: boolean, focusOnMount: boolean) {
    this.opener = isOpen ? 'initial' : 'imperative'
    this.isPending = isOpen
    this.#focusOnMount = focusOnMount
  }

  get wasOpenedBy(): 'code' | 'key' | 'other' {
    if (this.opener === 'imperative') return 'code'
    return this.#eventType === 'keydown' ? 'key' : 'other'
  }

  opening(by: PopupOpener, event?: Event) {
    this.opener = by
    this.#eventType = event?.type
  }

  /** Unless somebody says otherwise, code opens the popup next. */
  reset() {
    this.isPending = false
    this.opening('imperative')
  }

  move(content: HTMLElement, { getTarget, isChosen = false, isOpen }: FocusRequest) {
    if (!this.isPending) return
    this.isPending = false
    if (keptField()) return
    const wanted = this.#wanted(isChosen)
    if (wanted === 'none') return
    const move = () => {
      const target = wanted === 'popup' ? content : getTarget?.()
      if (target) focusInside(content, target, isOpen)
    }
    if (this.#eventType !== 'pointerdown') return move()
    // The press focuses what it hit only after its event.
    requestAnimationFrame(() => {
      if (isOpen() && !content.contains(deepActiveElement(content.ownerDocument))) move()
    })
  }

  #wanted(isChosen: boolean): 'none' | 'popup' | 'auto' {
    if (this.opener === 'initial') return this.#focusOnMount ? 'auto' : 'none'
    if (this.opener === 'hover') return 'none'
    // A field that gets the focus would bring up the keyboard, which covers half of the popup.
    return this.opener === 'touch' && !isChosen ? 'popup' : 'auto'
  }
}

/** Focuses the target, or the popup itself where the target doesn't take the focus. */
function focusInside(content: HTMLElement, target: HTMLElement, isOpen: () => boolean) {
  focusByKit(target)
  if (!isOpen()) return
  const focused = deepActiveElement(content.ownerDocument)
  if (![target, content].some(element => containsComposed(element, focused))) focusByKit(content)
  else if (isFilledField(target)) target.select()
}

const TEXT_INPUTS = new Set(['text', 'search', 'url', 'tel', 'email', 'password'])

const isFilledField = (element: HTMLElement): element is HTMLInputElement =>
  element instanceof HTMLInputElement &&
  TEXT_INPUTS.has(element.type) &&
  element.value !== '' &&
  element.getAttribute('aria-expanded') !== 'true'
