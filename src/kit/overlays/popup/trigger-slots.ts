import { bindShortcut } from '#kit/behaviours/bind-shortcut.ts'
import { shortcutAriaKeys } from '#kit/behaviours/shortcut-keys.ts'
import type { SlotSpec } from '#kit/core/declaring/declaration.ts'
import { isHeldPress } from '#kit/core/input/held-keys.ts'
import { isFocusVisible, startModality } from '#kit/core/input/modality.ts'
import { otherPartKey, partWhileAsleep } from '#kit/core/parts/part-lookups.ts'
import { type AttrView, onPartProps, Part, type PartProps, type PartView } from '#kit/core/parts/part.ts'
import type { PopupApi } from './create-popup.ts'
import { closeWithTrigger } from './lost-trigger.ts'
import { disabledTriggerAttrs, ownsPopup, popupTriggerAttrs } from './popup-attributes.ts'
import type { PopupInternal } from './popup-internal.ts'
import type { PopupPreset } from './popup-preset.ts'
import type { PopupState } from './popup-state.ts'
import { registerTrigger } from './register-trigger.ts'

type TriggerView = PartView<PartProps, PopupApi, PopupState>
type PressPopupState = PopupState & { apple: boolean }

const pressProps = {
  id: 'id',
  disabled: 'boolean',
  focusableWhenDisabled: 'boolean',
  /** What the trigger hands to the popup. */
  payload: 'value',
  shortcut: 'string',
} as const
const hoverProps = { id: 'id', payload: 'value' } as const

/** A button that opens the popup when it is pressed, or by its shortcut. The popup sleeps until then. */
export const pressTriggerSlot = (preset: PopupPreset) =>
  ({
    props: pressProps,
    focus: 'tab-stop',
    state: (state, { key, props }) => ({
      open: state.open && ownsPopup(state, key),
      disabled: props.disabled ?? false,
    }),
    attrs: (state, view) => ({
      ...popupTriggerAttrs(state, view.id, 'dialog', view.key, state.trigger === null ? firstTrigger(view) : undefined),
      type: 'button',
      ...disabledTriggerAttrs(view.props),
      'aria-keyshortcuts': view.props.shortcut ? shortcutAriaKeys(view.props.shortcut, state.apple) : null,
    }),
    on: { keydown: onKeyDown },
    press: ({ key, props, api }, event) => api.internal.press?.press(key, props, event),
    asleep: (element, part) => {
      const { key, store } = part
      const press = (event: Event) => pressByShortcut(part.api.internal, key, event)
      const ends = [
        bindTrigger(element, part, preset),
        bindShortcut(
          () => part.props.shortcut,
          press,
          { layer: element },
          change => onPartProps(part, change),
          store,
        ),
      ]
      return () => ends.forEach(end => end())
    },
  }) satisfies SlotSpec<PressPopupState, PopupApi, typeof pressProps>

/** An element that opens the popup while the pointer or the keyboard's focus is on it. */
export const hoverTriggerSlot = {
  props: hoverProps,
  state: (state, { key }) => ({ open: state.open && ownsPopup(state, key) }),
  on: {
    pointerenter: (event, { key, props, api }) => api.internal.hover?.enterTrigger(event, key, props.payload),
    pointerleave: (event, view) => awake(view)?.hover?.leaveTrigger(event),
    focusin: (event, view) => {
      const { el, key, props } = view
      // A press focuses too, and shall wake nobody.
      if (el && isFocusVisible()) view.api.internal.focus?.focusin(event, el, key, props.payload)
    },
    focusout: (event, view) => awake(view)?.focus?.focusout(event),
    keydown: onKeyDown,
  },
} satisfies SlotSpec<PopupState, PopupApi, typeof hoverProps>

/** Follows the pointer on a trigger that can also be pressed, once its popup is awake. */
export function listenToHover(element: HTMLElement, part: Part<PartProps, PopupApi, PopupState>): () => void {
  const { hover } = part.api.internal
  const onEnter = (event: PointerEvent) => {
    if (!part.props.disabled) hover?.enterTrigger(event, part.key, part.props.payload)
  }
  const onLeave = (event: PointerEvent) => hover?.leaveTrigger(event)
  element.addEventListener('pointerenter', onEnter)
  element.addEventListener('pointerleave', onLeave)
  return () => {
    element.removeEventListener('pointerenter', onEnter)
    element.removeEventListener('pointerleave', onLeave)
  }
}

/** Prepares the page for the popup, and lets the trigger own it. */
export function bindTrigger(element: HTMLElement, part: Part<PartProps, PopupApi, PopupState>, preset: PopupPreset) {
  const { key, store, owner } = part
  preset.resetStyles?.prepare(owner.name, 'content')
  preset.placement?.prepare()
  startModality()
  const passOn = registerTrigger(store, key, () => otherPartKey(part, 'trigger', key))
  return () => {
    const popup = store.get().open && awake(part)
    if (popup) closeWithTrigger(popup, key, element, passOn)
    else passOn()
  }
}

/** The popup's inside, unless it sleeps: then there is nothing that it could do. */
export const awake = (view: TriggerView): PopupInternal | undefined =>
  view instanceof Part && view.owner.sleep ? undefined : view.api.internal

const firstTrigger = (view: AttrView<PartProps, PopupApi>) =>
  partWhileAsleep(view, 'trigger')?.key ?? view.api.internal.parts.triggers[0]?.key

function onKeyDown(event: KeyboardEvent, view: TriggerView) {
  // The popup may have left the focus here.
  if (isHeldPress(event)) return event.preventDefault()
  const { el, key, props } = view
  const isPress = event.key === 'Enter' || event.key === ' '
  const popup = isPress ? view.api.internal : awake(view)
  if (!el || !popup || popup.press?.keydown(event, el, key, props) || popup.focus?.keydown(event)) return
  popup.popup.triggerKeydown(event)
}

function pressByShortcut({ parts, store, control }: PopupInternal, trigger: string, event: Event) {
  const { disabled, payload } = parts.triggerProps(trigger)
  if (disabled) return
  if (store.get().open) return control.hide({ reason: 'shortcut', event })
  void control.show({ by: 'keyboard', reason: 'shortcut', event, trigger, payload })
}
