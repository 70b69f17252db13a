import { accessibleName } from '#kit/behaviours/accessible-name.ts'
import { falseIfUnset } from '#kit/behaviours/batch-set.ts'
import { isOwnEvent } from '#kit/behaviours/own-parts.ts'
import { openAttrs } from '#kit/behaviours/state-attributes.ts'
import { kind, type SlotSpec } from '#kit/core/declaring/declaration.ts'
import { type AttrView, type Part, PartAttrView, type PartProps } from '#kit/core/parts/part.ts'
import { descriptionSlot, focusProps, placementProps, popupContentSlot, titleSlot } from '../popup/content-slots.ts'
import { popupContentAttrs } from '../popup/popup-attributes.ts'
import type { PopupPreset } from '../popup/popup-preset.ts'
import { menuShortcutSlot, triggerShortcut } from '../popup/shortcut-slot.ts'
import { pressTriggerSlot } from '../popup/trigger-slots.ts'
import type { CloseAction } from './close-action.ts'
import type { DialogApi } from './dialog-api.ts'
import type { DialogState } from './dialog-state.ts'
import { watchKeyboardInset } from './keyboard-inset.ts'

const contentProps = { container: placementProps.container, ...focusProps } as const
const closeProps = {
  id: 'id',
  /** What the dialog answers whoever opened it. */
  value: 'string',
  /** The dialog closes once this has succeeded. */
  action: kind<CloseAction>('action'),
} as const

const CONTENTS = '[data-slot="dialog-content"], [data-slot="alert-dialog-content"]'

/** The parts of dialogs and alert dialogs. */
export const dialogSlots = (preset: PopupPreset) => {
  const trigger = pressTriggerSlot(preset)
  return {
    trigger: {
      ...trigger,
      attrs: (state, view) => ({
        ...trigger.attrs(state, view),
        // While a modal dialog is open, nobody can reach its trigger.
        ...(state.modal === true && { 'aria-expanded': null }),
      }),
    } satisfies SlotSpec<DialogState, DialogApi, typeof trigger.props>,
    backdrop: {
      role: 'presentation',
      present: (state, view) => state.mounted || isKeptMounted(view),
      state: ({ open, nested, stack }) => ({ open, nested, nestedOpen: stack > 0 }),
      attrs: state => ({ hidden: state.mounted ? null : '', ...openAttrs(state.open), ...nestingAttrs(state) }),
      bind: (element, { api }) => {
        preset.resetStyles?.bind(element)
        return api.internal.popup.backdrop(element)
      },
    } satisfies SlotSpec<DialogState, DialogApi>,
    content: {
      ...popupContentSlot,
      props: contentProps,
      role: preset.role,
      state: ({ open, modal, nested, stack, payload, pending, presentation }) => ({
        open,
        modal,
        nested,
        nestedOpen: stack > 0,
        stack,
        payload,
        pending: pending !== null,
        presentation,
      }),
      attrs: (state, view) => ({
        ...popupContentAttrs(state, view.id),
        ...nameAttrs(state, view),
        ...nestingAttrs(state),
        'aria-modal': state.modal === true ? 'true' : null,
        'data-presentation': preset.presentation ? state.presentation : null,
        style: `--dialog-stack: ${state.stack}`,
      }),
      on: {
        // Of dialogs inside each other, the innermost handles the key.
        keydown: (event, { el, api }) => {
          const contents = `${CONTENTS}, [data-slot="${el?.dataset.slot}"]` // a page may call its own otherwise
          if (el && isOwnEvent(el, event, contents)) api.internal.popup.keydown(event)
        },
      },
      bind: (element, part) => {
        const { store } = part
        // Written before the browser lays the popup out.
        const stopWatching = store.get().presentation === 'sheet' ? undefined : watchKeyboardInset(element)
        const unbind = popupContentSlot.bind(element, part)
        falseIfUnset(store, 'titled')
        return () => {
          unbind()
          stopWatching?.()
        }
      },
    } satisfies SlotSpec<DialogState, DialogApi, typeof contentProps>,
    title: titleSlot,
    description: descriptionSlot,
    close: {
      props: closeProps,
      state: ({ pending, errors }, { key }) => ({ pending: pending === key, error: errors[key] }),
      attrs: ({ pending }, { key }) => ({
        type: 'button',
        'aria-busy': pending === key ? 'true' : null,
        'aria-disabled': pending === null ? null : 'true',
        'data-pending': pending === key ? '' : null,
        'data-disabled': pending === null || pending === key ? null : '',
      }),
      press: ({ key, props, api }, event) => api.internal.closePress(key, props, event),
    } satisfies SlotSpec<DialogState, DialogApi, typeof closeProps>,
    shortcut: menuShortcutSlot<DialogState>(triggerShortcut),
  }
}

const nestingAttrs = ({ nested, stack }: DialogState) => ({
  'data-nested': nested ? '' : null,
  'data-nested-open': stack > 0 ? '' : null,
})

/** A dialog without a title is named after its trigger. */
function nameAttrs({ titled, described }: DialogState, view: AttrView<PartProps, DialogApi>) {
  const trigger = titled === false ? view.api.internal.trigger : undefined
  return {
    'aria-labelledby': titled === false ? null : `${view.id}-title`,
    'aria-label': trigger ? accessibleName(trigger) || null : null,
    'aria-describedby': described ? `${view.id}-description` : null,
  }
}

/** Whether the content stays in the document, and its backdrop with it. Asking the api would wake the dialog. */
function isKeptMounted(view: AttrView<PartProps, DialogApi>): boolean {
  if (!(view instanceof PartAttrView)) return false
  const { owner }: Part = view.part
  return owner.parts.inSlot('content')[0]?.props.keepMounted === true
}
