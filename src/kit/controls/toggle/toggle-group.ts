import { orientationOf } from '#kit/behaviours/roving-keys.ts'
import { kind, type OptionValues } from '#kit/core/declaring/declaration.ts'
import { defineComponent } from '#kit/core/declaring/define-component.ts'
import { watchFormDisabled } from '#kit/core/input/fieldset-disabled.ts'
import type { RovingScope } from './roving-scope.ts'
import { createToggleGroupApi, isGroupDisabled } from './toggle-group-api.ts'

const options = {
  value: kind<readonly string[]>('list'),
  defaultValue: kind<readonly string[]>('list'),
  onValueChange: 'callback',
  /** Several toggles may be pressed. */
  multiple: 'boolean',
  /** Whether the only pressed toggle can be released; yes unless this is false. */
  deselectable: 'boolean',
  disabled: 'boolean',
  orientation: kind<'horizontal' | 'vertical'>('string'),
  loop: 'boolean',
  /** The toolbar around the group, whose tab stop its toggles share. */
  toolbar: kind<RovingScope | undefined>('value'),
  controller: 'value',
} as const
export type ToggleGroupOptions = typeof options

const fromOptions = ({ multiple, deselectable, disabled, orientation, toolbar }: OptionValues<ToggleGroupOptions>) => ({
  multiple: multiple ?? false,
  deselectable: deselectable ?? true,
  disabled: disabled ?? false,
  orientation: orientationOf(orientation, 'horizontal'),
  scopeDisabled: toolbar?.disabled ?? false,
})
export type ToggleGroupState = ReturnType<typeof fromOptions> & {
  /** What the pressed toggles stand for, in the order of the document. */
  value: readonly string[]
  formDisabled: boolean
  stop: string | null
}

const NONE: readonly string[] = []

/** Toggles that share one value. */
export const toggleGroup = defineComponent({
  name: 'toggle',
  options,
  state: (given): ToggleGroupState => ({
    ...fromOptions(given),
    value: given.value ?? given.defaultValue ?? NONE,
    formDisabled: false,
    stop: null,
  }),
  sync: given => (given.value === undefined ? fromOptions(given) : { ...fromOptions(given), value: given.value }),
  api: context => createToggleGroupApi(context),
  slots: define => ({
    group: define({
      role: 'group',
      state: state => ({
        value: state.value,
        multiple: state.multiple,
        disabled: isGroupDisabled(state),
        orientation: state.orientation,
      }),
      attrs: state => ({
        'data-orientation': state.orientation,
        'data-disabled': isGroupDisabled(state) ? '' : null,
      }),
      bind: (element, { store, api }) => {
        const ends = [watchFormDisabled(element, store), api.internal.followToolbar()]
        return () => ends.forEach(end => end?.())
      },
    }),
  }),
  agent: { actions: ['setValue', 'toggle'], closed: true, items: api => api.internal.items() },
})
