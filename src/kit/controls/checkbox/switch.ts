import { defineComponent } from '#kit/core/declaring/define-component.ts'
import { createChange } from '#kit/core/state/change.ts'
import { checkableAttrs, checkableSlots, checkableState } from './checkable-slots.ts'
import { checkableOptions, type CheckedState, createCheckedApi, syncCheckable } from './checked-api.ts'

/** Turns something on or off at once. */
export const switchControl = defineComponent({
  name: 'switch',
  options: { ...checkableOptions, checked: 'boolean', defaultChecked: 'boolean', onCheckedChange: 'callback' },
  state: (options): CheckedState => ({
    ...syncCheckable(options),
    checked: options.checked ?? options.defaultChecked ?? false,
    initial: options.defaultChecked ?? options.checked ?? false,
    formDisabled: false,
  }),
  sync: ({ checked, defaultChecked, ...options }) => ({
    ...syncCheckable(options),
    ...(checked !== undefined && { checked }),
    ...(defaultChecked !== undefined && { initial: defaultChecked }),
  }),
  api: context => createCheckedApi(context, createChange(context)),
  slots: define => ({
    root: define({ ...checkableSlots.root, role: 'switch', state: checkableState }),
    input: define(checkableSlots.input),
    thumb: define({ state: checkableState, attrs: checkableAttrs }),
  }),
  agent: { actions: ['setChecked'] },
  controlled: ['checked'],
})
