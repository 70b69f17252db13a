import { useContext } from 'react'
import { fieldControlRender, FieldContext, useFieldControl } from '#kit/controls/field/use-field-control.tsx'
import type { ElementProps } from '#kit/core/react/bind-parts.ts'
import type { ComponentHandle } from '#kit/core/react/component-handle.ts'
import type { OptionsOf, PartStateOf } from '#kit/core/declaring/define-component.ts'
import type { AnyProps } from '#kit/core/react/merge-props.ts'
import type { StatefulProps } from '#kit/core/react/render-element.ts'
import { useRenderedPart } from '#kit/core/react/use-rendered-part.ts'
import { useComponent } from '#kit/core/react/use-component.ts'
import { input } from './input.ts'
import { textarea } from './textarea.ts'

type RootProps<F extends typeof input | typeof textarea, Tag extends 'input' | 'textarea'> = OptionsOf<F> &
  ElementProps<Tag, keyof OptionsOf<F>, PartStateOf<F, 'root'>>
export type InputRootProps = RootProps<typeof input, 'input'>
export type TextareaRootProps = RootProps<typeof textarea, 'textarea'>

/** The kit's `input` element; inside a field it takes its name, its labels and whether it is disabled from there. */
export function InputRoot({ onValueChange, controller, ...props }: InputRootProps) {
  const { value, defaultValue } = props
  const handle = useComponent(input, { value, defaultValue, onValueChange, controller })
  return useTextField(handle, 'input', props)
}

/** The kit's `textarea` element, as much part of a field as `InputRoot`. */
export function TextareaRoot({
  onValueChange,
  controller,
  autoResize,
  onSubmit,
  submitShortcut,
  ...props
}: TextareaRootProps) {
  const { value, defaultValue } = props
  const options = { value, defaultValue, onValueChange, controller, autoResize, onSubmit, submitShortcut }
  return useTextField(useComponent(textarea, options), 'textarea', props)
}

function useTextField<State extends object>(
  handle: ComponentHandle,
  tag: 'input' | 'textarea',
  {
    value,
    defaultValue,
    render,
    ...props
  }: Pick<InputRootProps, 'value' | 'defaultValue'> & Pick<StatefulProps<State>, 'render'> & AnyProps,
) {
  const control = useFieldControl(useContext(FieldContext))
  const disabled = props.disabled === true || control?.disabled === true
  const { readOnly, required } = props
  return useRenderedPart(
    handle,
    'root',
    { disabled, readOnly, required },
    {
      dir: 'auto', // as the text will be read
      ...props,
      ...(value === undefined ? { defaultValue } : { value, onChange: props.onChange ?? ignore }),
      name: props.name ?? control?.name,
      disabled,
      render: fieldControlRender(control, tag, render),
    },
    tag,
  )
}

/** React warns of a field with a value that nobody listens to; here `onValueChange` does. */
const ignore = () => {}
