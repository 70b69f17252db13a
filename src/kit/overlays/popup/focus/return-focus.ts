import { matchesFocusable } from '#kit/behaviours/focusables.ts'
import { lastClosedTarget, topmostLayerOf } from '#kit/behaviours/layer-stack.ts'
import { focusByKit } from '#kit/core/input/modality.ts'
import { closestComposed, deepActiveElement } from '#kit/core/input/page.ts'
import { focusNeighbour, type Surroundings, surroundingsOf } from './focus-neighbour.ts'
import { restoreSelection, saveSelection, type SavedSelection } from './saved-selection.ts'

type MaybeElement = HTMLElement | null | undefined

/** What gets the focus when a popup closes: "trigger", "none", or an element that may be given by a selector. */
export type FinalFocus = string | HTMLElement | (() => MaybeElement)

type Triggers = {
  readonly trigger: () => MaybeElement
  /** Where focus returns by default. */
  readonly returnTrigger: () => MaybeElement
}
type RestoreOptions = {
  readonly finalFocus?: FinalFocus | null
  /** Takes a neighbour only where nothing but the element itself has gone. */
  readonly strict?: boolean
  readonly withSelection?: boolean
}

/** What had the focus when a popup opened, and what gets it back. */
export class ReturnFocus {
  readonly #triggers: Triggers
  readonly previous: HTMLElement | undefined
  /** The previous focus comes before the trigger: nobody has used that. */
  readonly #prefersPrevious: boolean
  readonly #selection: SavedSelection | undefined
  /** What the layer around the previous focus, or a popup that has just closed, returns to. */
  readonly #outerTarget: () => HTMLElement | undefined
  #surroundings: Surroundings = []
  #isChoosing = false

  constructor(previous: HTMLElement | undefined, triggers: Triggers, wasOpenedBy: 'code' | 'key' | 'other') {
    const layer = previous && topmostLayerOf(previous)
    const closed = lastClosedTarget()
    const isShortcut =
      wasOpenedBy === 'key' && previous && !layer && !closed && !triggers.returnTrigger()?.contains(previous)
    this.#triggers = triggers
    this.previous = previous
    this.#prefersPrevious = wasOpenedBy === 'code' || !!isShortcut
    this.#selection = previous && saveSelection(previous)
    this.#outerTarget = () => (layer ? layer.returnTarget() : closed)
  }

  /** Notes what stands around the element that gets the focus back, in case that goes away. */
  noteSurroundings(content: HTMLElement) {
    const target = this.#find(content, () => true)
    this.#surroundings = target ? surroundingsOf(target) : []
  }

  /** What would get the focus back now. */
  target(content: HTMLElement): HTMLElement | undefined {
    return this.#find(content, matchesFocusable)
  }

  #find(content: HTMLElement, suits: (element: HTMLElement) => boolean): HTMLElement | undefined {
    // Popups opened from each other may ask in a circle.
    if (this.#isChoosing) return undefined
    this.#isChoosing = true
    try {
      for (const candidate of this.#candidates(content, false)) {
        const element = candidate()
        if (element && canTakeFocus(element, content) && suits(element)) return element
      }
      return undefined
    } finally {
      this.#isChoosing = false
    }
  }

  /** Gives the focus back to the first candidate that takes it. */
  restore(content: HTMLElement, { finalFocus, strict = false, withSelection = true }: RestoreOptions = {}) {
    if (finalFocus === 'none') return
    const isOwn = finalFocus && finalFocus !== 'trigger'
    const candidates = [
      ...(isOwn ? [() => resolveFinalFocus(finalFocus, content.ownerDocument)] : []),
      ...this.#candidates(content, strict),
    ]
    candidates.some(candidate => this.#focus(candidate(), content, withSelection))
  }

  #candidates(content: HTMLElement, strict: boolean): readonly (() => MaybeElement)[] {
    const { trigger, returnTrigger } = this.#triggers
    const previous = () => this.previous
    const neighbour = () => focusNeighbour(this.#surroundings, { content, strict })
    return this.#prefersPrevious
      ? [previous, this.#outerTarget, returnTrigger, neighbour, trigger]
      : [returnTrigger, previous, this.#outerTarget, neighbour, trigger]
  }

  #focus(element: MaybeElement, content: HTMLElement, withSelection: boolean): boolean {
    if (!element || !canTakeFocus(element, content)) return false
    // The page may have moved the selection while the popup was open.
    const selection =
      withSelection && element === this.previous ? (saveSelection(element) ?? this.#selection) : undefined
    focusByKit(element)
    if (deepActiveElement(element.ownerDocument) !== element) return false
    if (selection) restoreSelection(element, selection)
    return true
  }
}

/** The element that has the focus; none while that is nowhere in particular. */
export function focusedIn(document: Document): HTMLElement | undefined {
  const focused = deepActiveElement(document)
  return focused instanceof HTMLElement && focused !== document.body ? focused : undefined
}

/** Whether no element has the focus, or an inert one. */
export function isFocusInert(document: Document): boolean {
  const focused = focusedIn(document)
  return !focused || !!closestComposed(focused, '[inert]')
}

/** Whether keys go nowhere: no element has the focus, or one that can't be used any more. */
export const isFocusLost = (document: Document): boolean =>
  isFocusInert(document) || !focusedIn(document)?.checkVisibility({ visibilityProperty: true })

const canTakeFocus = (element: HTMLElement, content: HTMLElement) =>
  element.isConnected && !content.contains(element) && !closestComposed(element, '[inert]')

function resolveFinalFocus(finalFocus: FinalFocus, document: Document): MaybeElement {
  if (typeof finalFocus === 'string') return document.querySelector<HTMLElement>(finalFocus)
  return typeof finalFocus === 'function' ? finalFocus() : finalFocus
}
