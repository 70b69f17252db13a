import { type ComponentProps, type ReactNode, useContext } from 'react'
import {
  FieldContext,
  fieldControlId,
  fieldControlRender,
  useFieldControl,
} from '#kit/controls/field/use-field-control.tsx'
import { bindParts } from '#kit/core/react/bind-parts.ts'
import { useHandle } from '#kit/core/parts/part-scope.ts'
import { renderElement } from '#kit/core/react/render-element.ts'
import { numberInput } from './number-input.ts'

const parts = bindParts(numberInput, {
  root: 'div',
  group: 'div',
  control: 'input',
  increment: 'button',
  decrement: 'button',
  'scrub-area': 'span',
  'hidden-input': 'input',
})

export type NumberInputRootProps = ComponentProps<typeof parts.Root>

/** Holds the number that a `NumberInputControl` inside it edits. */
export function NumberInputRoot({ children, ...props }: NumberInputRootProps) {
  const field = useContext(FieldContext)
  const control = useFieldControl(field)
  return (
    <parts.Root
      {...props}
      name={props.name ?? control?.name}
      disabled={props.disabled || control?.disabled}
      controlId={props.controlId ?? fieldControlId(field) ?? undefined}
    >
      {typeof children === 'function' ? state => withHiddenInput(children(state)) : withHiddenInput(children)}
    </parts.Root>
  )
}

const withHiddenInput = (children: ReactNode) => (
  <>
    {children}
    <parts.HiddenInput />
  </>
)

/** The field in which the person types. */
export function NumberInputControl({ render, ...props }: ComponentProps<typeof parts.Control>) {
  const control = useFieldControl(useContext(FieldContext))
  if (!useHandle(numberInput)) throw new Error('NumberInputControl must be used inside <NumberInput>.')
  return <parts.Control {...props} render={fieldControlRender(control, 'input', render)} />
}

/** Changes the number while the pointer drags on it, as on a label; elsewhere a plain `span`. */
export function NumberInputScrubArea(props: ComponentProps<typeof parts.ScrubArea>) {
  if (useHandle(numberInput)) return <parts.ScrubArea {...props} />
  const { orientation: _, pixelsPerStep: __, render, ...rest } = props
  return renderElement('span', rest, render, {})
}

export const NumberInputGroup = parts.Group
export const NumberInputIncrement = parts.Increment
export const NumberInputDecrement = parts.Decrement
