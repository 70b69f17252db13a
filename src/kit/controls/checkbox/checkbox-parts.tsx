import { type ComponentProps, useContext } from 'react'
import { bindParts } from '#kit/core/react/bind-parts.ts'
import { FieldContext, fieldControlRender, useFieldControl } from '../field/use-field-control.tsx'
import { checkbox } from './checkbox.ts'
import { switchControl } from './switch.ts'

const checkboxParts = bindParts(checkbox, { root: 'button', input: 'input', indicator: 'span' })
const switchParts = bindParts(switchControl, { root: 'button', input: 'input', thumb: 'span' })

export type CheckboxRootProps = ComponentProps<typeof checkboxParts.Root>
export type SwitchRootProps = ComponentProps<typeof switchParts.Root>

/** A checkbox, also the control of the field around it. */
export function CheckboxRoot(props: CheckboxRootProps) {
  const control = useFieldControl(useContext(FieldContext))
  return (
    <checkboxParts.Root
      {...props}
      name={props.name ?? control?.name}
      disabled={props.disabled || control?.disabled}
      render={fieldControlRender(control, 'button', props.render, <checkboxParts.Input />)}
    />
  )
}

/** A switch, also the control of the field around it. */
export function SwitchRoot(props: SwitchRootProps) {
  const control = useFieldControl(useContext(FieldContext))
  return (
    <switchParts.Root
      {...props}
      name={props.name ?? control?.name}
      disabled={props.disabled || control?.disabled}
      render={fieldControlRender(control, 'button', props.render, <switchParts.Input />)}
    />
  )
}

/** Marks the checkbox while it is on or mixed. */
export const CheckboxIndicator = checkboxParts.Indicator
export const SwitchThumb = switchParts.Thumb
