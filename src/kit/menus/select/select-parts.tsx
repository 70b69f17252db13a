import { type ComponentProps, type ReactNode, useContext } from 'react'
import { useContentRegistration } from '#kit/collections/list-parts/default-content.tsx'
import type { ListValueProps } from '#kit/collections/list-parts/list-value.ts'
import { PickerChildren } from '#kit/collections/list-parts/picker-children.tsx'
import { pickerTags } from '#kit/collections/list-parts/picker-slots.ts'
import { renderItems } from '#kit/collections/list-parts/render-items.tsx'
import { whileEmpty } from '#kit/collections/list-parts/while-empty.ts'
import { fieldControlRender, FieldContext, useFieldControl } from '#kit/controls/field/use-field-control.tsx'
import { bindParts, type ElementProps } from '#kit/core/react/bind-parts.ts'
import type { OptionsOf } from '#kit/core/declaring/define-component.ts'
import { requireHandle as useRequiredHandle, useHandle } from '#kit/core/parts/part-scope.ts'
import { renderElement } from '#kit/core/react/render-element.ts'
import { triggerOrFallback } from '#kit/overlays/popup/outside-trigger.tsx'
import { popupContent } from '#kit/overlays/popup/page-parts.tsx'
import { select } from './select.ts'

const parts = bindParts(select, {
  ...pickerTags,
  root: 'div',
  label: 'div',
  'scroll-up-arrow': 'div',
  'scroll-down-arrow': 'div',
})
export const {
  Label: SelectLabel,
  Clear: SelectClear,
  List: SelectList,
  Input: SelectInput,
  Item: SelectItem,
  ItemText: SelectItemText,
  ItemIndicator: SelectItemIndicator,
  Group: SelectGroup,
  GroupLabel: SelectGroupLabel,
  Separator: SelectSeparator,
  Status: SelectStatus,
  Arrow: SelectArrow,
  ScrollUpArrow: SelectScrollUpArrow,
  ScrollDownArrow: SelectScrollDownArrow,
} = parts

type Options = OptionsOf<typeof select>
export type SelectRootProps<Value = string> = ListValueProps<Value> &
  Omit<Options, keyof ListValueProps> &
  Omit<ElementProps<'div', keyof Options, object>, 'children'> & { readonly children?: ReactNode }

/** Holds the trigger of a select and its content. Inside a field it takes its name and whether it is disabled from there. */
export function SelectRoot<Value = string>({ children, ...props }: SelectRootProps<Value>) {
  const control = useFieldControl(useContext(FieldContext))
  return (
    <parts.Root {...props} name={props.name ?? control?.name} disabled={props.disabled || control?.disabled}>
      <PickerChildren
        component={select}
        container={props.container}
        controller={props.controller}
        indicator={SelectItemIndicator}
        content={<SelectContent />}
      >
        {children}
      </PickerChildren>
    </parts.Root>
  )
}

function Trigger({ render, ...props }: ComponentProps<typeof parts.Trigger>) {
  const control = useFieldControl(useContext(FieldContext))
  const isNamed = control !== null || props['aria-labelledby'] !== undefined
  return <parts.Trigger {...props} named={isNamed} render={fieldControlRender(control, 'button', render)} />
}
const AnyTrigger = triggerOrFallback(select, Trigger, 'button', { readOnly: false, required: false, placeholder: true })

/** The button that opens the list; it shows the selected labels unless the page gives it something else. */
export const SelectTrigger = ({ children = <SelectValue />, ...props }: ComponentProps<typeof AnyTrigger>) => (
  <AnyTrigger {...props}>{children}</AnyTrigger>
)

const NOTHING_SELECTED = { value: null, label: '', labels: [], placeholder: true }

/** The labels of what is selected. */
export function SelectValue(props: ComponentProps<typeof parts.Value>) {
  const handle = useHandle(select)
  const { children, placeholder = handle?.state.placeholder } = props
  if (!handle) {
    const { maxLabels: _, getMoreLabel: _label, text: _text, placeholder: _placeholder, render, ...rest } = props
    return renderElement('span', { ...rest, children: children ?? placeholder }, render, NOTHING_SELECTED)
  }
  if (children || props.text) return <parts.Value {...props} />
  return <parts.Value {...props}>{state => (state.placeholder ? placeholder : state.label)}</parts.Value>
}

/** Shows its children while nothing is listed. */
export const SelectEmpty = ({ children, ...props }: ComponentProps<typeof parts.Empty>) => (
  <parts.Empty {...props}>{whileEmpty(children)}</parts.Empty>
)

const Popup = popupContent(select, parts.Content, parts.Viewport)

/** The popup with the list: of the children, or of the root's `items`. */
export function SelectContent({ children, ...props }: ComponentProps<typeof parts.Content>) {
  const { api } = useRequiredHandle(select)
  useContentRegistration()
  const { Item, Group, GroupLabel, Separator } = parts
  return (
    <Popup {...props}>
      {children ??
        (({ items }) =>
          renderItems({ items, parts: { Item, Group, GroupLabel, Separator }, keyOf: api.internal.keyOf }))}
    </Popup>
  )
}
