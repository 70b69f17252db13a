import { type ModalKind, type ModalModes, modalModes } from '#kit/behaviours/modal-modes.ts'
import { createChange } from '#kit/core/state/change.ts'
import type { ChangeReason } from '#kit/core/state/change-source.ts'
import type { ComponentContext } from '#kit/core/declaring/declaration.ts'
import { deriveFromOptions } from '#kit/core/declaring/derive.ts'
import type { Store } from '#kit/core/state/store.ts'
import type { Dismissal, DismissalRules } from './dismissal.ts'
import type { FocusTrigger } from './focus-trigger.ts'
import type { HoverGroup } from './hover-group.ts'
import type { HoverTrigger } from './hover-trigger.ts'
import { createOpenRequests, type OpenRequests, type OpenRules } from './open-requests.ts'
import type { PopupBehavior } from './popup-behaviors.ts'
import type { CloseRequest, PopupBinding, PopupControllerOptions } from './popup-controller-options.ts'
import { createPopupController, type PopupController } from './popup-controller.ts'
import { PopupParts } from './popup-parts.ts'
import type { PopupPreset, PopupRole } from './popup-preset.ts'
import type { Presentation } from './popup-presentation.ts'
import type { PopupOptionKinds, PopupState } from './popup-state.ts'
import type { PressTrigger } from './press-trigger.ts'

type MaybeElement = HTMLElement | null | undefined
export type PopupContext = ComponentContext<PopupOptionKinds, PopupState>

/** What a component does otherwise than popups of its kind. */
export type PopupRules = OpenRules &
  DismissalRules &
  Pick<
    PopupControllerOptions,
    'parent' | 'persistent' | 'takesEscape' | 'onEscape' | 'onShow' | 'onOpenChange' | 'onOpenChangeComplete'
  > & {
    readonly trigger?: () => MaybeElement
    /** What counts as inside besides the content; triggers do, unless this says otherwise. */
    readonly contains?: (node: Node, event?: Event) => boolean
    readonly modal?: () => ModalModes
    /** Carries out what the popup itself wants closed. */
    readonly dismiss?: (reason: ChangeReason, request: CloseRequest) => void
    readonly presentation?: () => string | undefined
    /** What suits better to be focused first than the first tab stop. */
    readonly preferredFocus?: (content: HTMLElement) => MaybeElement
    readonly bind?: () => Partial<PopupBinding>
  }

export type PopupSetup = {
  readonly preset: PopupPreset
  /** The slots of the content and of the triggers. */
  readonly slot?: string
  readonly trigger?: string
  readonly role?: PopupRole
  readonly behavior?: Partial<PopupBehavior>
  readonly rules?: (popup: PopupInternal) => PopupRules
}

/** A popup component as its own parts see it. */
export class PopupInternal {
  readonly id: string
  readonly preset: PopupPreset
  readonly role: PopupRole | undefined
  readonly store: Store<PopupState>
  readonly parts: PopupParts
  readonly rules: PopupRules
  readonly dismissal: Dismissal | undefined
  readonly presentation: Presentation | undefined
  readonly press: PressTrigger | undefined
  readonly group: HoverGroup | undefined
  readonly hover: HoverTrigger | undefined
  readonly focus: FocusTrigger | undefined
  readonly popup: PopupController
  readonly control: OpenRequests
  readonly #context: PopupContext
  #hadOneTrigger = true

  constructor(context: PopupContext, setup: PopupSetup) {
    const { preset, slot = 'content', trigger = 'trigger' } = setup
    const { id, label, store } = context
    this.#context = context
    this.id = id
    this.preset = preset
    this.role = setup.role ?? preset.role
    this.store = store
    this.parts = new PopupParts(context, trigger, slot)
    this.rules = setup.rules?.(this) ?? {}
    this.dismissal = preset.dismissal?.(() => context.options(), this.rules)
    this.presentation = preset.presentation?.(this)
    this.press = preset.press?.(this)
    this.group = preset.group?.(this)
    this.hover = preset.hover?.(this, this.group)
    this.focus = preset.focus?.(this)
    preset.resetStyles?.prepare(label, slot)
    preset.placement?.prepare()

    this.popup = createPopupController(this.#controllerOptions(setup.behavior))
    const change = createChange(context)
    this.control = createOpenRequests({
      store,
      change,
      popup: this.popup,
      dismissal: this.dismissal,
      payload: preset.payload?.(store, change),
      rules: this.#openRules(),
      onDestroy: callback => context.onDestroy(callback),
    })
    this.#followOptions()
  }

  options() {
    return this.#context.options()
  }

  onDestroy(callback: () => void) {
    this.#context.onDestroy(callback)
  }

  /** The trigger that owns the popup, else the first one. */
  get trigger(): HTMLElement | undefined {
    if (this.rules.trigger) return this.rules.trigger() ?? undefined
    return this.#ownTrigger ?? this.parts.triggerElement()
  }

  /** Where the popup stands and the focus returns: not another trigger when the one that opened it has gone. */
  get returnTrigger(): HTMLElement | undefined {
    const isGone = this.store.get().trigger !== null && !this.#ownTrigger
    // An element in the place of the only trigger does as well.
    return isGone && !this.rules.trigger && !this.#hadOneTrigger ? undefined : this.trigger
  }

  get #ownTrigger(): HTMLElement | undefined {
    const { trigger } = this.store.get()
    return trigger === null ? undefined : this.parts.triggerElement(trigger)
  }

  /** How much of the page the popup holds: as its options say, all of it for a sheet, else as usual. */
  deriveModal() {
    const { modal } = this.preset
    if (modal !== undefined) this.store.set({ modal: this.#modalOf(modal, this.options().modal) })
  }

  #modalOf(usual: ModalKind, given: ModalKind | undefined): ModalKind {
    return given ?? (this.store.get().presentation === 'sheet' || usual)
  }

  #followOptions() {
    const { store, popup, preset } = this
    this.deriveModal()
    store.subscribe((_live, _quiet, changed) => {
      if (changed.includes('modal')) popup.updateModal()
    })
    deriveFromOptions(this.#context, ['mounted', 'modal'], ({ open }, state, { modal }) => {
      const derived: Partial<PopupState> = {}
      if (open && !state.open) popup.focusOrigin.rendering()
      // A popup that closes stays mounted until it has disappeared.
      if (open !== undefined && open !== state.open && popup.mountedAs(open) === open) derived.mounted = open
      if (preset.modal !== undefined) derived.modal = this.#modalOf(preset.modal, modal)
      return derived
    })
  }

  #controllerOptions(behavior: Partial<PopupBehavior> | undefined): PopupControllerOptions {
    const { preset, rules, store, parts, press } = this
    const { contains, dismiss, modal, onOpenChange, onOpenChangeComplete } = rules
    return {
      ...rules,
      preset: preset.behavior,
      behavior,
      store,
      position: preset.placement?.position,
      owner: { component: this.#context.label, id: this.id },
      trigger: () => this.trigger,
      returnTrigger: () => this.returnTrigger,
      contains: (node, event) =>
        contains
          ? contains(node, event)
          : !!this.trigger?.contains(node) || (press !== undefined && event !== undefined && parts.isInTrigger(node)),
      close: (reason, request) => {
        if (dismiss) dismiss(reason, request)
        else this.control.hide({ ...request, reason })
      },
      modal: () => modal?.() ?? modalModes(store.get().modal),
      finalFocus: () => parts.contentProps().finalFocus,
      onOpenChange: (open, details) => {
        onOpenChange?.(open, details)
        this.group?.openChanged(open)
        this.hover?.clear()
        this.focus?.clear()
        if (!open) return
        this.#hadOneTrigger = parts.triggers.length <= 1
        this.presentation?.resolve()
        this.deriveModal()
      },
      onOpenChangeComplete: (open, details) => {
        onOpenChangeComplete?.(open, details)
        this.options().onOpenChangeComplete?.(open)
      },
    }
  }

  /** Opening a popup ends what the pointer was about to do. */
  #openRules(): OpenRules {
    const { rules, hover, group } = this
    return {
      ...rules,
      open: (request, proceed) => {
        hover?.clear()
        group?.closeOther(request.event)
        return rules.open ? rules.open(request, proceed) : proceed()
      },
      reopen: (request, proceed) => {
        hover?.clear()
        if (rules.reopen) rules.reopen(request, proceed)
        else proceed()
      },
    }
  }
}
