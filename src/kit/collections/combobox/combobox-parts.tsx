import { type ComponentProps, createContext, memo, type ReactNode, useContext, useLayoutEffect, useState } from 'react'
import { createPortal } from 'react-dom'
import { fieldControlRender, FieldContext, useFieldControl } from '#kit/controls/field/use-field-control.tsx'
import { bindParts } from '#kit/core/react/bind-parts.ts'
import type { OptionsOf } from '#kit/core/declaring/define-component.ts'
import { requireHandle as useRequiredHandle } from '#kit/core/parts/part-scope.ts'
import { popupContent } from '#kit/overlays/popup/page-parts.tsx'
import { useContentRegistration } from '../list-parts/default-content.tsx'
import type { ListValueProps } from '../list-parts/list-value.ts'
import { PickerChildren } from '../list-parts/picker-children.tsx'
import { pickerTags } from '../list-parts/picker-slots.ts'
import { renderItems } from '../list-parts/render-items.tsx'
import { whileEmpty } from '../list-parts/while-empty.ts'
import { combobox } from './combobox.ts'

const parts = bindParts(combobox, { ...pickerTags, label: 'label', header: 'div' })
export const {
  Label: ComboboxLabel,
  Trigger: ComboboxTrigger,
  Clear: ComboboxClear,
  Value: ComboboxValue,
  Item: ComboboxItem,
  ItemText: ComboboxItemText,
  ItemIndicator: ComboboxItemIndicator,
  Group: ComboboxGroup,
  GroupLabel: ComboboxGroupLabel,
  Status: ComboboxStatus,
  Arrow: ComboboxArrow,
} = parts

type Options = OptionsOf<typeof combobox>
export type ComboboxRootProps<Value = string> = ListValueProps<Value> &
  Omit<Options, keyof ListValueProps> & { readonly children?: ReactNode }

/** Where the field goes while the list is a sheet. */
const SheetHeader = createContext<{
  readonly header: HTMLElement | null
  readonly setHeader: (header: HTMLElement | null) => void
} | null>(null)

/** Holds the field of a combobox and its content; it has no element of its own. */
export function ComboboxRoot<Value = string>({ children, ...props }: ComboboxRootProps<Value>) {
  const control = useFieldControl(useContext(FieldContext))
  return (
    <parts.Root {...props} name={props.name ?? control?.name} disabled={props.disabled || control?.disabled}>
      <AroundField>
        <PickerChildren
          component={combobox}
          container={props.container}
          controller={props.controller}
          indicator={ComboboxItemIndicator}
          content={<ComboboxContent />}
        >
          {children}
        </PickerChildren>
      </AroundField>
    </parts.Root>
  )
}

/** Lets the field know the label that it shows, and the sheet where it stands. */
function AroundField({ children }: { readonly children: ReactNode }) {
  const [header, setHeader] = useState<HTMLElement | null>(null)
  const { showLearnedLabel } = useRequiredHandle(combobox).api.internal
  useLayoutEffect(showLearnedLabel, [showLearnedLabel])
  return <SheetHeader value={{ header, setHeader }}>{children}</SheetHeader>
}

/** The text field. In a sheet it stands at its top. */
export function ComboboxInput({ render, ...props }: ComponentProps<typeof parts.Input>) {
  const control = useFieldControl(useContext(FieldContext))
  const header = useContext(SheetHeader)?.header
  const input = <parts.Input {...props} render={fieldControlRender(control, 'input', render)} />
  return header ? createPortal(input, header) : input
}

const Popup = popupContent(combobox, parts.Content, parts.Viewport)

/** The popup with the list: of the children, or of the root's `items`. */
export function ComboboxContent({ children, ...props }: ComponentProps<typeof parts.Content>) {
  const { state } = useRequiredHandle(combobox)
  const setHeader = useContext(SheetHeader)?.setHeader
  useContentRegistration()
  const header = <parts.Header ref={setHeader} />
  if (typeof children === 'function') {
    return (
      <Popup {...props}>
        {content => (
          <>
            {header}
            {children(content)}
          </>
        )}
      </Popup>
    )
  }
  return (
    <Popup {...props}>
      {header}
      {children ?? (state.items && <ComboboxList />)}
    </Popup>
  )
}

const { Group, GroupLabel, Separator } = parts
/** Typing leaves the items alone that stay. */
const Item = memo(parts.Item)

/** The list itself, for contents that hold more than that. */
export function ComboboxList({ children, ...props }: ComponentProps<typeof parts.List>) {
  const { api } = useRequiredHandle(combobox)
  return (
    <parts.List {...props}>
      {children ??
        (({ items }) =>
          renderItems({ items, parts: { Item, Group, GroupLabel, Separator }, keyOf: api.internal.keyOf }))}
    </parts.List>
  )
}

/** Shows its children while nothing is listed. */
export const ComboboxEmpty = ({ children, ...props }: ComponentProps<typeof parts.Empty>) => (
  <parts.Empty {...props}>{whileEmpty(children)}</parts.Empty>
)
