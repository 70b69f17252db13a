import { useContext } from 'react'
import { fieldControlRender, FieldContext, useFieldControl } from '#kit/controls/field/use-field-control.tsx'
import { bindParts, type ElementProps } from '#kit/core/react/bind-parts.ts'
import type { OptionsOf, PartStateOf } from '#kit/core/declaring/define-component.ts'
import { requireHandle } from '#kit/core/parts/part-scope.ts'
import { HiddenFormFields } from '../list-parts/hidden-form-fields.tsx'
import type { ListValueProps } from '../list-parts/list-value.ts'
import { renderItems } from '../list-parts/render-items.tsx'
import { listbox } from './listbox.ts'

const parts = bindParts(listbox, {
  root: 'div',
  item: 'div',
  'item-indicator': 'span',
  'item-icon': 'span',
  group: 'div',
  'group-label': 'div',
  separator: 'div',
})

type Options = OptionsOf<typeof listbox>
export type ListboxRootProps<Value = string> = ListValueProps<Value> &
  Omit<Options, keyof ListValueProps> &
  ElementProps<'div', keyof Options, PartStateOf<typeof listbox, 'root'>>

/** A list of `ListboxItem`s, or of its `items`. Inside a field it is the field's control. */
export function ListboxRoot<Value = string>(props: ListboxRootProps<Value>) {
  const control = useFieldControl(useContext(FieldContext))
  const { children = props.items && <ListboxItems /> } = props
  return (
    <parts.Root
      {...props}
      name={props.name ?? control?.name}
      disabled={props.disabled || control?.disabled}
      render={fieldControlRender(control, 'div', props.render, <HiddenFormFields component={listbox} />)}
    >
      {children}
    </parts.Root>
  )
}
export const ListboxItem = parts.Item

function ListboxItems() {
  const { state, api } = requireHandle(listbox)
  const { Item, Group, GroupLabel, Separator } = parts
  return renderItems({
    items: state.items ?? [],
    parts: { Item, Group, GroupLabel, Separator },
    keyOf: api.internal.keyOf,
  })
}
