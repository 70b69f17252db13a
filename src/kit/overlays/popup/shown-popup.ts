import { watchBack } from '#kit/behaviours/back-gesture.ts'
import { guardIframeFocus } from '#kit/behaviours/iframe-focus.ts'
import { activeLayers, isAbove, layerStack } from '#kit/behaviours/layer-stack.ts'
import type { Layer } from '#kit/behaviours/layer.ts'
import type { ModalModes } from '#kit/behaviours/modal-modes.ts'
import { pushLayer } from '#kit/behaviours/push-layer.ts'
import { enterTransition } from '#kit/behaviours/transitions.ts'
import { keptField } from '#src/lib/kept-field.ts'
import type { Anchor } from '../placement/anchor-box.ts'
import type { Positioning } from '../placement/position-popup.ts'
import { watchDialogForms } from './dialog-forms.ts'
import { watchFocusLoss } from './focus/focus-loss.ts'
import { holdPage, type PageHold } from './hold-page.ts'
import { type PopupBehavior, tabModeOf } from './popup-behaviors.ts'
import { shieldOuterForm } from './outer-form.ts'
import type { PopupBinding, PopupControllerOptions } from './popup-controller-options.ts'
import { blocksShortcuts, createPopupLayer } from './popup-layer.ts'
import { watchTabFromNowhere } from './focus/tab-keys.ts'
import { hideFromTopLayer, keepFocus, showInTopLayer, watchTopLayer } from './top-layer.ts'

type Setup = {
  readonly content: HTMLElement
  readonly binding: PopupBinding
  readonly behavior: PopupBehavior
  readonly options: PopupControllerOptions
  readonly modes: ModalModes
  /** Lets the content appear; nothing when it is only shown again. */
  readonly enter: ((content: HTMLElement) => () => void) | undefined
  readonly returnTarget: () => HTMLElement | undefined
  readonly wasPressedAway: () => boolean
  /** The page around has become inert. */
  readonly onHeld: () => void
  /** Shows the popup again, above all others. */
  readonly raise: () => void
}
type End = (() => void) | void

const popups = new WeakMap<Layer, ShownPopup>()

/** A popup on the page, from the moment when it appears until it has disappeared. */
export class ShownPopup {
  readonly content: HTMLElement
  readonly host: HTMLElement
  readonly layer: Layer
  readonly positioning: Positioning | undefined
  readonly #setup: Setup
  readonly #ends: End[] = []
  #backdrop: HTMLElement | undefined
  #hold: PageHold | undefined
  #stopWatchingBack: (() => void) | undefined

  constructor(setup: Setup) {
    const { content, binding, behavior, options, modes } = setup
    const { close } = options
    this.#setup = setup
    this.content = content
    this.host = binding.host?.() ?? content
    const backdrop = binding.backdrop?.()
    if (backdrop) this.#ends.push(this.#showBackdrop(backdrop))
    content.hidden = false
    this.#show(this.host)
    this.positioning = this.#place()
    this.#ends.push(this.positioning, setup.enter?.(content))

    const layer = createPopupLayer({
      ...setup,
      host: this.host,
      backdrop: () => this.#backdrop,
      isOutOfSight: () => this.#hold?.isPaused() ?? false,
    })
    this.layer = layer
    popups.set(layer, this)
    this.#ends.push(pushLayer(layer), options.onShow?.(layer), binding.onShow?.(layer))
    if (modes.inertAndLock) this.#holdPage()
    this.#ends.push(...this.elements.map(element => spareBelow(layer, element)))

    if (behavior.dismissOnFocusLoss && tabModeOf(behavior, modes) === 'flow') {
      this.#ends.push(watchFocusLoss(layer, event => close('focus-out', { event, focus: false })))
    }
    const isInnermostTrap = () => activeLayers().findLast(other => popups.get(other)?.keepsTab) === layer
    this.#ends.push(
      guardIframeFocus(content, () => this.keepsTab),
      watchTabFromNowhere(layer, isInnermostTrap),
      shieldOuterForm(content),
      watchDialogForms(layer, (event, returnValue) => close('close-press', { event, focus: true, returnValue })),
    )
    if (!binding.inline) this.#ends.push(watchTopLayer(this.host, focused => this.#showAgain(focused)))
    if (behavior.closeWatcher) this.#stopWatchingBack = watchBack(event => close('back', { event, focus: true }))
    raisePopupsFrom(this)
  }

  /** What stays usable while a popup below keeps the page inert. */
  get elements(): readonly HTMLElement[] {
    return this.#backdrop ? [this.content, this.#backdrop] : [this.content]
  }

  get keepsTab(): boolean {
    const { behavior, options } = this.#setup
    return tabModeOf(behavior, options.modal()) === 'trap'
  }

  get trigger(): HTMLElement | undefined {
    return this.#setup.options.trigger() ?? undefined
  }

  raise() {
    this.#setup.raise()
  }

  updateModes(modes: ModalModes) {
    this.layer.modal = modes.consumeOutsidePress
    this.layer.blocking = blocksShortcuts(this.#setup.behavior, modes)
    if (!modes.inertAndLock) this.releasePage()
    else if (!this.#hold && this.layer.active) this.#holdPage()
  }

  /** Takes a backdrop that the page rendered only now; the result forgets it. */
  addBackdrop(backdrop: HTMLElement): () => void {
    if (backdrop === this.#backdrop) return () => {}
    const { ownerDocument } = backdrop
    const leave = this.#showBackdrop(backdrop)
    const endSparing = spareBelow(this.layer, backdrop)
    const endOwnSparing = this.layer.keep?.(backdrop)
    // The browser puts the element shown last on top.
    if (!this.#setup.binding.inline) {
      keepFocus(ownerDocument, () => {
        hideFromTopLayer(this.host)
        showInTopLayer(this.host)
      })
    }
    return () => {
      leave()
      endSparing()
      endOwnSparing?.()
      this.#backdrop = undefined
    }
  }

  /** The popup begins to disappear. */
  leave() {
    this.#setup.binding.onClose?.()
    this.#stopWatchingBack?.()
  }

  /** Ends everything that belongs to the popup; its elements stay as they are. */
  end() {
    this.releasePage()
    this.#stopWatchingBack?.()
    for (const end of this.#ends.splice(0)) end?.()
  }

  hide() {
    if (this.#setup.binding.inline) return
    hideFromTopLayer(this.host)
    if (this.#backdrop) hideFromTopLayer(this.#backdrop)
  }

  #show(element: HTMLElement) {
    element.hidden = false
    if (!this.#setup.binding.inline) showInTopLayer(element)
  }

  /** Shows the popup where the browser hid it, then all that lies above. */
  #showAgain(focused: HTMLElement | undefined) {
    const { stack } = layerStack
    const hidden = stack.slice(stack.indexOf(this.layer)).flatMap(layer => popups.get(layer) ?? [])
    const show = () => {
      for (const popup of hidden) {
        popup.hide()
        if (popup.#backdrop) popup.#show(popup.#backdrop)
        popup.#show(popup.host)
      }
    }
    keepFocus(this.host.ownerDocument, show, focused)
  }

  #showBackdrop(backdrop: HTMLElement): () => void {
    this.#backdrop = backdrop
    this.#show(backdrop)
    return this.#setup.enter ? enterTransition(backdrop) : () => {}
  }

  #place(): Positioning | undefined {
    const { content, binding, options } = this.#setup
    if (!options.position || !binding.position || binding.inline) return undefined
    let anchor: Anchor | null | undefined
    const getAnchor = () => {
      // A popup whose trigger has gone stays where it is. While it disappears, another trigger may have it already.
      if (!anchor || options.store.get().open) anchor = binding.anchor?.() ?? anchor ?? options.trigger()
      return anchor
    }
    const positioning = options.position(getAnchor, content, binding.position, () =>
      options.close('anchor-hidden', { focus: false }),
    )
    this.#ends.push(binding.rendered?.(positioning.follow))
    return positioning
  }

  #holdPage() {
    const { options, behavior, onHeld } = this.#setup
    const kept = () => {
      const above = activeLayers().filter(layer => layer !== this.layer && isAbove(layer, this.layer))
      const trigger = behavior.keepTrigger ? this.trigger : undefined
      return [
        ...this.elements,
        ...(options.persistent?.() ?? []),
        ...(trigger ? [trigger] : []),
        ...[keptField() ?? []].flat(),
        ...above.flatMap(layer => popups.get(layer)?.elements ?? layer.el),
      ]
    }
    this.#hold = holdPage(this.content, kept, onHeld)
    this.layer.keep = this.#hold.keep
  }

  /** Lets the page around be used again. */
  releasePage() {
    this.#hold?.()
    this.#hold = undefined
    this.layer.keep = undefined
  }
}

/** Keeps the element usable where popups below make the page inert. */
function spareBelow(layer: Layer, element: HTMLElement): () => void {
  const below = new Set(activeLayers())
  for (let outer = layer.parent; outer; outer = outer.parent) below.add(outer)
  below.delete(layer)
  const ends = [...below].map(other =>
    other.el.ownerDocument === element.ownerDocument && isAbove(layer, other) ? other.keep?.(element) : undefined,
  )
  return () => ends.forEach(end => end?.())
}

/** Popups that were opened from inside one that is shown anew lie above it again. */
function raisePopupsFrom({ content, layer }: ShownPopup) {
  const holds = (element: HTMLElement, popup: ShownPopup) =>
    [popup.content, popup.trigger].some(inner => inner && inner !== element && element.contains(inner))
  const inside = activeLayers().flatMap(other => {
    const popup = other === layer ? undefined : popups.get(other)
    return popup && holds(content, popup) ? [popup] : []
  })
  for (const popup of inside) {
    if (!inside.some(other => other !== popup && holds(other.content, popup))) popup.raise()
  }
}
