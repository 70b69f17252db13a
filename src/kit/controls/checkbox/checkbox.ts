import { kind, type OptionParser, type OptionValues } from '#kit/core/declaring/declaration.ts'
import { defineComponent } from '#kit/core/declaring/define-component.ts'
import { liveAttrs } from '#kit/core/parts/live-attributes.ts'
import { animateIndicator } from './animate-indicator.ts'
import { checkableAttrs, checkableSlots, checkableState } from './checkable-slots.ts'
import { createCheckboxApi } from './checkbox-api.ts'
import { type CheckboxGroup, checkboxGroupMembership } from './checkbox-group.ts'
import { checkableOptions, type CheckedState, syncCheckable } from './checked-api.ts'

/** Of some that a checkbox stands for, only a part may be on. */
export type Checked = boolean | 'indeterminate'

export type CheckboxState = CheckedState<'indeterminate'> & {
  /** The indicator still shows while it leaves. */
  exiting: boolean
  /** The ids of the checkboxes that this one stands for. */
  controls: string | undefined
}

const checkedOption: OptionParser<Checked | undefined> = text => {
  if (text === null || text === undefined) return undefined
  return text === 'indeterminate' ? text : text !== 'false'
}

const options = {
  ...checkableOptions,
  checked: checkedOption,
  defaultChecked: checkedOption,
  onCheckedChange: 'callback',
  /** Stands for all others of its group. */
  parent: 'boolean',
  group: kind<() => CheckboxGroup | undefined>('value'),
  /** The values of the group's checked ones, where the page keeps them in a list. */
  groupValue: kind<readonly string[]>('list'),
} as const
export type CheckboxOptions = typeof options

const fromOptions = (given: OptionValues<CheckboxOptions>) => ({
  ...syncCheckable(given),
  ...(given.checked !== undefined && { checked: given.checked }),
  ...(given.defaultChecked !== undefined && { initial: given.defaultChecked }),
  ...checkboxGroupMembership(given),
})

const partState = (state: CheckboxState) => ({
  ...checkableState(state),
  indeterminate: state.checked === 'indeterminate',
})

/** Is on, off or mixed. */
export const checkbox = defineComponent({
  name: 'checkbox',
  options,
  state: (given): CheckboxState => {
    const checked = given.checked ?? given.defaultChecked ?? false
    return {
      checked,
      initial: checked,
      formDisabled: false,
      exiting: false,
      controls: undefined,
      ...fromOptions(given),
    }
  },
  sync: fromOptions,
  live: ['controls'],
  api: context => createCheckboxApi(context),
  slots: define => ({
    root: define({
      ...checkableSlots.root,
      role: 'checkbox',
      state: partState,
      live: liveAttrs(({ controls }: CheckboxState) => ({ 'aria-controls': controls })),
      bind: (element, { api }) => api.internal.joinGroup(element),
    }),
    input: define(checkableSlots.input),
    indicator: define({
      props: { keepMounted: 'boolean' },
      present: ({ checked, exiting }, { props }) => props.keepMounted === true || checked !== false || exiting,
      state: partState,
      attrs: checkableAttrs,
      bind: (element, { api, store }) =>
        animateIndicator(element, {
          checked: api.getChecked,
          isChanged: api.isChanged,
          finishExit: api.internal.finishExit,
          subscribe: listener => store.subscribe(listener),
        }),
    }),
  }),
  agent: { actions: ['setChecked'] },
  controlled: ['checked'],
})
