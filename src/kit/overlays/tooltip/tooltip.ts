import { shortcutAriaKeys } from '#kit/behaviours/shortcut-keys.ts'
import { kind, type OptionValues } from '#kit/core/declaring/declaration.ts'
import { defineComponent } from '#kit/core/declaring/define-component.ts'
import { inNextTask } from '#kit/core/state/later.ts'
import { isApple } from '#kit/core/input/page.ts'
import { placementPreset } from '../placement/placement-preset.ts'
import { arrowSlot, placementProps, popupContentSlot } from '../popup/content-slots.ts'
import { focusTrigger } from '../popup/focus-trigger.ts'
import { hoverGroup } from '../popup/hover-group.ts'
import { hoverTrigger } from '../popup/hover-trigger.ts'
import { ownsPopup, popupContentAttrs } from '../popup/popup-attributes.ts'
import { popoverReset, type PopupPreset } from '../popup/popup-preset.ts'
import { hoverPopupOptions, startPopupState } from '../popup/popup-state.ts'
import { menuShortcutSlot } from '../popup/shortcut-slot.ts'
import { triggerPayload } from '../popup/trigger-payload.ts'
import { awake, bindTrigger, hoverTriggerSlot } from '../popup/trigger-slots.ts'
import { syncAccessibleLabel } from './displayed-text.ts'
import { hasOwnName } from './has-own-name.ts'
import { createTooltipApi, type TooltipState } from './tooltip-api.ts'

export const tooltipPreset: PopupPreset = {
  behavior: 'tooltip',
  role: 'tooltip',
  side: 'top',
  delay: 600,
  closeDelay: 0,
  focusDelay: 0,
  payload: triggerPayload,
  placement: placementPreset,
  hover: hoverTrigger,
  focus: focusTrigger,
  group: hoverGroup,
  resetStyles: popoverReset,
}

const options = {
  ...hoverPopupOptions,
  /** A press on the trigger opens and closes the tooltip. */
  toggleable: 'boolean',
  /** A press closes it, unless this is false. */
  closeOnPress: 'boolean',
  /** Whether the text names the trigger or describes it; as left out, it names a trigger that has no name. */
  type: kind<'label' | 'description'>('string'),
  shortcut: 'string',
} as const

const fromOptions = ({ type, shortcut }: OptionValues<typeof options>) => ({ type, shortcut })

const isLabel = ({ type, unnamed }: TooltipState) => (type ? type === 'label' : unnamed)

/** A short text at what the pointer or the keyboard's focus is on. */
export const tooltip = defineComponent({
  name: 'tooltip',
  options,
  state: (given): TooltipState => ({
    ...startPopupState(given),
    ...fromOptions(given),
    instant: false,
    unnamed: false,
    apple: false,
  }),
  sync: given => (given.open === undefined ? fromOptions(given) : { ...fromOptions(given), open: given.open }),
  asleep: ({ open, defaultOpen, controller }) => open === undefined && !defaultOpen && !controller,
  api: context => createTooltipApi(context, tooltipPreset),
  slots: define => ({
    trigger: define({
      ...hoverTriggerSlot,
      attrs: (state, { id, key }) => ({
        type: 'button',
        'aria-labelledby': isLabel(state) ? `${id}-content` : null,
        'aria-describedby': !isLabel(state) && ownsPopup(state, key) ? `${id}-content` : null,
        'aria-keyshortcuts': state.shortcut ? shortcutAriaKeys(state.shortcut, state.apple) : null,
      }),
      on: {
        ...hoverTriggerSlot.on,
        pointerenter: (event, { key, props, api }) => api.internal.enter(event, key, props.payload),
        pointerleave: (event, view) => {
          if (awake(view)) view.api.internal.leave(event)
        },
      },
      press: ({ el, key, props, api }, event) => {
        if (el) api.internal.tooltipPress(key, props.payload, event, el)
      },
      asleep: (element, part) => {
        const { store, id, key } = part
        const unbind = bindTrigger(element, part, tooltipPreset)
        let isBound = true
        // The page may still be naming the trigger.
        inNextTask(() => {
          if (isBound && ownsPopup(store.get(), key))
            store.set({ unnamed: !hasOwnName(element, `${id}-content`), apple: isApple() })
        })
        return () => {
          isBound = false
          unbind()
        }
      },
    }),
    content: define({
      ...popupContentSlot,
      props: placementProps,
      role: 'tooltip',
      // References to the text work also while it is hidden.
      present: () => true,
      state: ({ open, instant, payload }) => ({ open, instant, payload }),
      attrs: (state, { id }) => ({
        ...popupContentAttrs(state, id),
        tabindex: null,
        'data-instant': state.instant ? '' : null,
      }),
      asleep: element => syncAccessibleLabel(element),
      bind: (element, part) => {
        if (part.store.get().open) part.api.internal.group?.join()
        return popupContentSlot.bind(element, part)
      },
    }),
    arrow: define(arrowSlot),
    shortcut: define(menuShortcutSlot<TooltipState>(({ shortcut }) => shortcut)),
  }),
  agent: { actions: ['setOpen'] },
})
