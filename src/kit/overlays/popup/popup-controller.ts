import { escapeToLayer } from '#kit/behaviours/layer-escape.ts'
import { layerContains, markClosed } from '#kit/behaviours/layer-stack.ts'
import type { Layer } from '#kit/behaviours/layer.ts'
import { type ModalModes, modalModes } from '#kit/behaviours/modal-modes.ts'
import { registerPopupElement } from '#kit/behaviours/popup-elements.ts'
import { setOpenAttrs } from '#kit/behaviours/state-attributes.ts'
import { tabStops } from '#kit/behaviours/tab-stops.ts'
import { enterFresh, enterTransition, exitTogether } from '#kit/behaviours/transitions.ts'
import type { ChangeReason } from '#kit/core/state/change-source.ts'
import { queueFlush } from '#kit/core/state/flush-queue.ts'
import { startModality } from '#kit/core/input/modality.ts'
import { FocusOrigin } from './focus/focus-origin.ts'
import { giveFocusBack } from './focus/give-focus-back.ts'
import { InitialFocus } from './focus/initial-focus.ts'
import { type PopupBehavior, popupBehaviors, type TabMode, tabModeOf } from './popup-behaviors.ts'
import type {
  CloseDetails,
  FocusReturnMode,
  PopupBinding,
  PopupControllerOptions,
  PopupOpener,
} from './popup-controller-options.ts'
import { focusedIn, isFocusInert, isFocusLost } from './focus/return-focus.ts'
import { ShownPopup } from './shown-popup.ts'
import { cycleTab, flowTab, isPlainTab } from './focus/tab-keys.ts'
import { hideFromTopLayer, keepFocus } from './top-layer.ts'
import { isBusy } from './while-busy.ts'

type Bound = { readonly element: HTMLElement; readonly binding: PopupBinding }
/** Told when the popup opens, and when it closes; then it says why. */
export type OpenObserver = (open: boolean) => CloseDetails | undefined

/** Shows, places and dismisses a popup as its component's `open` state says; it never decides that itself. */
export class PopupController {
  readonly focusOrigin: FocusOrigin
  readonly #options: PopupControllerOptions
  readonly #behavior: PopupBehavior
  readonly #initialFocus: InitialFocus
  #isOpen: boolean
  #observer: OpenObserver | undefined
  #bound: Bound | undefined
  #shown: ShownPopup | undefined
  /** How focus returns from the coming close. */
  #focusMode: FocusReturnMode = true
  #isCompletionPending = false
  #wasPressedAway = false
  /** The popup was opened only to be read: it leaves focus and page alone. */
  #isQuiet = false
  #cancelExit: (() => void) | undefined

  constructor(options: PopupControllerOptions) {
    const { store, preset, behavior } = options
    this.#options = options
    this.#behavior = { ...popupBehaviors[preset], ...behavior }
    this.#isOpen = store.get().open
    this.#initialFocus = new InitialFocus(this.#isOpen, this.#behavior.focusOnMount)
    this.focusOrigin = new FocusOrigin(options, this.#initialFocus)
    if (this.#isOpen) this.focusOrigin.rendering()
    store.subscribe(() => {
      const { open } = store.get()
      if (open === this.#isOpen) return
      this.#isOpen = open
      if (open) this.#open()
      else this.#close()
    })
  }

  /** How the popup was opened. */
  get opener(): PopupOpener {
    return this.#initialFocus.opener
  }
  get layer(): Layer | undefined {
    return this.#shown?.layer
  }
  /** The content, while it is shown. */
  get element(): HTMLElement | undefined {
    return this.#shown?.content
  }

  /** Takes the element that holds the popup's content; the result lets it go. */
  bind(element: HTMLElement, binding: PopupBinding): () => void {
    const bound = { element, binding }
    const unregister = registerPopupElement(element)
    let isWanted = true
    const attach = () => {
      if (!isWanted || !element.isConnected) return
      this.#bound = bound
      if (this.#options.store.get().mounted) this.#show(bound, enterFresh)
      // It closed while the page had the content away, and the browser still shows that.
      else hideFromTopLayer(binding.host?.() ?? element)
    }
    if (element.isConnected) attach()
    else queueFlush(attach)
    return () => {
      isWanted = false
      unregister()
      if (this.#bound === bound) this.#bound = undefined
      if (this.#shown?.content === element) this.#lose(this.#shown)
    }
  }

  /** Takes a backdrop that the page renders while the popup is open. */
  backdrop(element: HTMLElement): () => void {
    return this.#shown?.addBackdrop(element) ?? (() => {})
  }

  /** Says how the popup is about to be opened. */
  opening(by: PopupOpener, event?: Event) {
    this.#initialFocus.opening(by, event)
  }

  /** Says how focus returns from the coming close. */
  returnFocus(mode: FocusReturnMode) {
    this.#focusMode = mode
  }

  observe(observer: OpenObserver) {
    this.#observer = observer
  }

  requestClose(reason: ChangeReason, event?: Event) {
    this.#options.close(reason, { event, focus: true })
  }

  /** The `mounted` that goes with an `open`: a popup that closes stays until it has disappeared. */
  mountedAs(open: boolean): boolean {
    return open || this.#shown !== undefined
  }

  initialFocus(getTarget?: () => HTMLElement | null | undefined, isChosen?: boolean) {
    const shown = this.#shown
    if (!shown || !this.#isOpen || !this.#behavior.movesFocus) return
    const isOpen = () => this.#isOpen && this.#shown === shown
    this.#initialFocus.move(shown.content, { getTarget, isChosen, isOpen })
  }

  place() {
    this.#shown?.positioning?.place()
  }

  checkPlacement() {
    this.#shown?.positioning?.follow()
  }

  updateModal() {
    this.#shown?.updateModes(this.#modes())
  }

  /** Handles the keys of the content that mean the same in every popup. */
  keydown(event: KeyboardEvent) {
    const shown = this.#shown
    if (!shown) return
    escapeToLayer(shown.layer, event)
    if (!isPlainTab(event)) return
    const { content, layer } = shown
    const mode = this.#tabMode()
    if (mode === 'close') this.#options.close('focus-out', { event, focus: false })
    else if (mode === 'trap') cycleTab(event, content, node => !layer.active || layerContains(layer, node))
    else if (mode === 'flow') flowTab(event, content, this.#options.trigger() ?? this.focusOrigin.noted?.previous)
  }

  /** Leads Tab from the trigger into a popup that stands right after it. */
  triggerKeydown(event: KeyboardEvent) {
    const content = this.element
    if (!content || !this.#isOpen || !isPlainTab(event) || event.shiftKey || this.#tabMode() !== 'flow') return
    event.preventDefault()
    const [first = content] = tabStops(content)
    first.focus()
  }

  #open() {
    const { store, trigger, onOpenChange, onOpenChangeComplete } = this.#options
    this.#observer?.(true)
    onOpenChange?.(true)
    this.#cancelExit?.()
    this.#cancelExit = undefined
    for (const element of this.#shown?.elements ?? []) setOpenAttrs(element, true)

    const owner = trigger()
    this.#isQuiet = this.opener === 'imperative' && !!owner && isBusy(owner)
    this.#initialFocus.isPending = !this.#isQuiet
    this.#isCompletionPending = true
    this.#focusMode = true
    if (typeof document === 'undefined') {
      store.set({ mounted: true })
      onOpenChangeComplete?.(true)
      return
    }
    this.focusOrigin.note(document)
    store.set({ mounted: true })
    if (this.#bound) this.#show(this.#bound, this.#bound.element.hidden ? enterFresh : enterTransition)
  }

  #close() {
    const { store, onOpenChange, onOpenChangeComplete, finalFocus } = this.#options
    const shown = this.#shown
    const mode = this.#behavior.movesFocus && !this.#isQuiet && this.#focusMode
    const details = this.#observer?.(false)
    this.#focusMode = true
    this.#isCompletionPending = false
    this.#initialFocus.reset()
    this.#wasPressedAway = details?.reason === 'outside-press'
    if (!shown) {
      onOpenChange?.(false, details)
      store.set({ mounted: false })
      onOpenChangeComplete?.(false, details)
      return
    }
    shown.releasePage() // nothing inert can get the focus
    markClosed(shown.layer.returnTarget())
    const mayReturn = mode !== false && this.#hasFocus(shown)
    onOpenChange?.(false, details)
    const target = finalFocus?.()
    shown.leave()
    // Before the popup changes: to move the focus, the browser works out the layout of all that has.
    const { noted } = this.focusOrigin
    if (mayReturn && noted) giveFocusBack(mode, shown.content, noted, target)
    // The element that got the focus back may have opened the popup again.
    if (this.#isOpen || this.#shown !== shown) return
    for (const element of shown.elements) setOpenAttrs(element, false)
    this.#cancelExit = exitTogether(shown.elements, () => {
      store.set({ mounted: false })
      this.#end()
      onOpenChangeComplete?.(false, details)
    })
  }

  /** Without `enter` the popup is there already, and only moves above the others. */
  #show({ element, binding }: Bound, enter?: typeof enterFresh) {
    const { ownerDocument } = element
    const returnFocus = this.focusOrigin.outside(element)
    const hasLostFocus = () => this.#isOpen && isFocusLost(ownerDocument)
    const isReplacing = this.#shown !== undefined && this.#shown.content !== element
    this.#shown?.end()
    startModality()
    this.#shown = new ShownPopup({
      content: element,
      binding,
      behavior: this.#behavior,
      options: this.#options,
      modes: this.#modes(),
      enter: enter && (content => enter(content, () => this.#complete())),
      returnTarget: () => returnFocus.target(element),
      wasPressedAway: () => this.#wasPressedAway,
      onHeld: () => {
        if (this.#tabMode() !== 'trap' || !this.#isOpen || !isFocusInert(ownerDocument)) return
        this.#initialFocus.isPending = true
        this.#moveFocus()
      },
      raise: () => this.#raise(),
    })
    returnFocus.noteSurroundings(element)
    // The page may have rendered the content anew while the focus was in it.
    const needsFocus = !this.#initialFocus.isPending && (isReplacing || this.#tabMode() === 'trap')
    if (needsFocus && hasLostFocus()) this.#initialFocus.isPending = true
    queueFlush(this.#moveFocus)
  }

  /** By then the content may be another element. */
  readonly #moveFocus = () => {
    const binding = this.#bound?.binding
    if (binding) this.initialFocus(binding.initialFocus, binding.chosenFocus?.())
  }

  #complete() {
    if (!this.#isCompletionPending) return
    this.#isCompletionPending = false
    this.#options.onOpenChangeComplete?.(true)
  }

  #raise() {
    const bound = this.#bound
    if (!bound) return
    keepFocus(bound.element.ownerDocument, () => {
      this.#shown?.end()
      this.#shown?.hide()
      this.#show(bound)
    })
  }

  #end() {
    this.#shown?.end()
    if (!this.#options.store.get().mounted) this.#shown?.hide()
    this.#shown = undefined
  }

  /** The page took the content away. */
  #lose({ content }: ShownPopup) {
    const { ownerDocument } = content
    const focused = focusedIn(ownerDocument)
    const hadFocus = !focused || content.contains(focused)
    this.#end()
    if (!this.#isOpen || this.#isQuiet || !hadFocus || !this.#behavior.movesFocus) return
    queueFlush(() => {
      const isGone = !this.#bound && !content.isConnected && isFocusLost(ownerDocument)
      if (isGone) this.focusOrigin.noted?.restore(content, { strict: true })
    })
  }

  /** Whether the focus is the popup's to give back. */
  #hasFocus({ content, layer }: ShownPopup): boolean {
    const focused = focusedIn(content.ownerDocument)
    if (!focused || content.contains(focused)) return true
    return layerContains(layer, focused) && !this.#options.trigger()?.contains(focused)
  }

  #modes(): ModalModes {
    return this.#isQuiet ? modalModes(false) : this.#options.modal()
  }

  #tabMode(): TabMode {
    return tabModeOf(this.#behavior, this.#modes())
  }
}

export const createPopupController = (options: PopupControllerOptions): PopupController => new PopupController(options)
