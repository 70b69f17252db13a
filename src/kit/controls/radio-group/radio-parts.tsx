import { createContext, useContext } from 'react'
import type { OptionsOf, PartStateOf } from '#kit/core/declaring/define-component.ts'
import { bindParts, type ElementProps } from '#kit/core/react/bind-parts.ts'
import { useRenderedPart } from '#kit/core/react/use-rendered-part.ts'
import { useComponent } from '#kit/core/react/use-component.ts'
import { type EnclosingField, FieldContext, fieldControlRender, useFieldControl } from '../field/use-field-control.tsx'
import { radio } from './radio.ts'

const parts = bindParts(radio, { input: 'input', indicator: 'span' })

/** The field whose control the group is. */
const GroupField = createContext<EnclosingField | null>(null)

type Options = OptionsOf<typeof radio>
export type RadioGroupProps = Options & ElementProps<'div', keyof Options, PartStateOf<typeof radio, 'group'>>

/** Holds one value out of those of the `RadioRoot`s inside. In a field it is the field's control. */
export function RadioGroup({
  value,
  defaultValue,
  onValueChange,
  disabled,
  readOnly,
  required,
  name,
  form,
  loop,
  controller,
  render,
  ...props
}: RadioGroupProps) {
  const field = useContext(FieldContext)
  const control = useFieldControl(field)
  const handle = useComponent(radio, {
    value,
    defaultValue,
    onValueChange,
    disabled: disabled || control?.disabled,
    readOnly,
    required,
    name: name ?? control?.name,
    form,
    loop,
    controller,
  })
  const element = { ...props, render: fieldControlRender(control, 'div', render) }
  return <GroupField value={field}>{useRenderedPart(handle, 'group', {}, element)}</GroupField>
}

type RadioProps = { readonly value: string; readonly disabled?: boolean }
export type RadioRootProps = RadioProps & ElementProps<'button', keyof RadioProps, PartStateOf<typeof radio, 'root'>>

export function RadioRoot({ value, disabled, render, ...props }: RadioRootProps) {
  const field = useContext(FieldContext)
  const isOfGroup = useContext(GroupField) === field
  const control = useFieldControl(isOfGroup ? null : field)
  const own = { value, disabled: disabled || control?.disabled }
  const element = { ...props, render: fieldControlRender(control, 'button', render, <parts.Input {...own} />) }
  return useRenderedPart(radio, 'root', own, element, 'button')
}

/** Marks the chosen radio. */
export const RadioIndicator = parts.Indicator
