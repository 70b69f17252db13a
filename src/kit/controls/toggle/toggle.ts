import { itemIconSlot } from '#kit/collections/list-parts/item-icon-slot.ts'
import { hasFocus } from '#kit/behaviours/focus-request.ts'
import { kind, type OptionValues } from '#kit/core/declaring/declaration.ts'
import { defineComponent } from '#kit/core/declaring/define-component.ts'
import type { ChangeDetails } from '#kit/core/state/change.ts'
import { bindButtonElement, buttonAttrs, buttonKeys, buttonRole, type ElementKind } from '../button/button-element.ts'
import type { RovingScope } from './roving-scope.ts'
import { createToggleApi, isToggleDisabled, stateAround } from './toggle-api.ts'
import type { ToggleGroupApi } from './toggle-group-api.ts'

const options = {
  pressed: 'boolean',
  defaultPressed: 'boolean',
  onPressedChange: kind<(pressed: boolean, details: ChangeDetails) => void>('callback'),
  /** What the toggle stands for in its group. */
  value: 'string',
  disabled: 'boolean',
  focusableWhenDisabled: 'boolean',
  controller: 'value',
  /** The group and the toolbar around the toggle. */
  group: kind<ToggleGroupApi | undefined>('value'),
  toolbar: kind<RovingScope | undefined>('value'),
} as const
export type ToggleOptions = typeof options

const fromOptions = ({ disabled, focusableWhenDisabled }: OptionValues<ToggleOptions>) => ({
  disabled: disabled ?? false,
  focusableWhenDisabled: focusableWhenDisabled ?? false,
})
export type ToggleState = ReturnType<typeof fromOptions> & {
  pressed: boolean
  formDisabled: boolean
  element: ElementKind
  /** The toggle shares a tab stop with others. */
  roving: boolean
  tabStop: boolean
  groupDisabled: boolean
  orientation: 'horizontal' | 'vertical' | undefined
}

/** A button that is pressed or not. */
export const toggle = defineComponent({
  name: 'toggle',
  options,
  state: (given): ToggleState => ({
    ...fromOptions(given),
    pressed: given.pressed ?? given.defaultPressed ?? false,
    formDisabled: false,
    // Nearly always so; the element tells when it is there.
    element: 'button',
    roving: false,
    tabStop: false,
    groupDisabled: false,
    orientation: undefined,
    ...stateAround(given, given.id),
  }),
  sync: given => (given.pressed === undefined ? fromOptions(given) : { ...fromOptions(given), pressed: given.pressed }),
  asleep: ({ group, toolbar, controller }) => !group && !toolbar && !controller,
  api: context => createToggleApi(context),
  slots: define => ({
    root: define({
      role: ({ element }) => buttonRole(element),
      roles: ['button'],
      focus: 'tab-stop',
      state: state => ({ pressed: state.pressed, disabled: isToggleDisabled(state) }),
      attrs: state => ({
        ...buttonAttrs(state.element, {
          disabled: isToggleDisabled(state),
          focusableWhenDisabled: state.focusableWhenDisabled,
          tabindex: state.roving ? (state.tabStop ? '0' : '-1') : undefined,
        }),
        'aria-pressed': String(state.pressed),
        'data-pressed': state.pressed ? '' : null,
        'data-orientation': state.orientation,
      }),
      press: ({ el, store, api }, event) => {
        const state = store.get()
        if (isToggleDisabled(state)) return event.preventDefault()
        if (el && state.roving && !hasFocus(el)) el.focus({ preventScroll: true })
        api.toggle({ reason: 'press', event })
      },
      on: {
        keydown: (event, view) => {
          buttonKeys.keydown(event, view)
          if (view.el && view.store.get().roving) view.api.internal.keydown(event, view.el)
        },
        keyup: buttonKeys.keyup,
      },
      asleep: (element, { store }) => bindButtonElement(element, store),
      bind: (element, { api }) => api.internal.join(element),
    }),
    icon: define(itemIconSlot({ item: '[data-slot="toggle"]', list: '[data-slot="toggle-group"]' })),
  }),
  controlled: ['pressed'],
  agent: { actions: ['setPressed'] },
})
