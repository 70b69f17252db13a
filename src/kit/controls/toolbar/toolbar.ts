import { orientationOf } from '#kit/behaviours/roving-keys.ts'
import { kind, type OptionValues } from '#kit/core/declaring/declaration.ts'
import { defineComponent } from '#kit/core/declaring/define-component.ts'
import { watchFormDisabled } from '#kit/core/input/fieldset-disabled.ts'
import type { Attributes } from '#kit/core/parts/part.ts'
import { buttonAttrs, buttonKeys, buttonRole, type ElementKind, noteElementKind } from '../button/button-element.ts'
import { createToolbarApi, isBlocked, isItemDisabled, isItemFocusable, type ToolbarItemView } from './toolbar-api.ts'

const options = {
  orientation: kind<'horizontal' | 'vertical'>('string'),
  loop: 'boolean',
  disabled: 'boolean',
  controller: 'value',
} as const
export type ToolbarOptions = typeof options

const fromOptions = ({ orientation, disabled }: OptionValues<ToolbarOptions>) => ({
  orientation: orientationOf(orientation, 'horizontal'),
  disabled: disabled ?? false,
})
export type ToolbarState = ReturnType<typeof fromOptions> & {
  formDisabled: boolean
  stop: string | null
  /** What kind of element each button is; a button where nothing is noted. */
  elements: Readonly<Record<string, ElementKind>>
}

const groupDisabled = { kind: 'boolean', from: 'group.disabled' } as const
const itemProps = { id: 'id', disabled: 'boolean', focusableWhenDisabled: 'boolean', groupDisabled } as const

/** A row of controls that is one tab stop. */
export const toolbar = defineComponent({
  name: 'toolbar',
  options,
  state: (given): ToolbarState => ({ ...fromOptions(given), formDisabled: false, stop: null, elements: {} }),
  sync: fromOptions,
  api: context => createToolbarApi(context),
  slots: define => ({
    root: define({
      role: 'toolbar',
      attrs: state => ({
        'aria-orientation': state.orientation,
        'data-orientation': state.orientation,
        'data-disabled': isBlocked(state) ? '' : null,
      }),
      on: {
        keydown: (event, { api }) => {
          if (event.target instanceof HTMLElement) api.internal.scope.keydown(event, event.target)
        },
      },
      bind: (element, { store }) => watchFormDisabled(element, store),
    }),
    button: define({
      props: itemProps,
      role: ({ elements }, { key }) => buttonRole(elements[key] ?? 'button'),
      attrs: (state, view) => ({
        ...buttonAttrs(state.elements[view.key] ?? 'button', {
          disabled: isItemDisabled(state, view.props),
          focusableWhenDisabled: view.props.focusableWhenDisabled ?? true,
          tabindex: tabindexOf(state, view) ?? undefined,
        }),
        'data-orientation': state.orientation,
      }),
      on: buttonKeys,
      bind: (element, part) => {
        noteElementKind(part.store, part.key, element)
        return part.api.internal.join(element, part)
      },
    }),
    link: define({
      props: { id: 'id', groupDisabled },
      attrs: (state, view) => {
        const disabled = isItemDisabled(state, view.props)
        return { ...itemAttrs(state, view), 'aria-disabled': disabled ? 'true' : null }
      },
      bind: (element, part) => part.api.internal.join(element, part),
    }),
    input: define({
      props: itemProps,
      attrs: (state, view) => {
        const disabled = isItemDisabled(state, view.props)
        const isReachable = isItemFocusable(state, view.props)
        return {
          ...itemAttrs(state, view),
          disabled: isReachable ? null : '',
          readonly: disabled && isReachable ? '' : null,
          'aria-disabled': disabled && isReachable ? 'true' : null,
        }
      },
      bind: (element, part) => part.api.internal.join(element, part),
    }),
    group: define({
      props: { id: 'id', disabled: 'boolean' },
      role: 'group',
      attrs: (state, { props }) => ({
        'data-orientation': state.orientation,
        'data-disabled': props.disabled || isBlocked(state) ? '' : null,
      }),
    }),
    separator: define({
      role: 'separator',
      attrs: ({ orientation }) => {
        const across = orientation === 'horizontal' ? 'vertical' : 'horizontal'
        return { 'aria-orientation': across, 'data-orientation': across }
      },
    }),
  }),
})

function tabindexOf(state: ToolbarState, { key, props, api }: ToolbarItemView): string | null {
  if (!isItemFocusable(state, props)) return null
  return api.internal.isStop(key, props) ? '0' : '-1'
}

const itemAttrs = (state: ToolbarState, view: ToolbarItemView): Attributes => ({
  tabindex: tabindexOf(state, view),
  'data-disabled': isItemDisabled(state, view.props) ? '' : null,
  'data-orientation': state.orientation,
})
