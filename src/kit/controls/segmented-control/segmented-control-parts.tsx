import { type ComponentProps, useContext } from 'react'
import { bindParts } from '#kit/core/react/bind-parts.ts'
import { FieldContext, fieldControlRender, useFieldControl } from '../field/use-field-control.tsx'
import { segmentedControl } from './segmented-control.ts'

const parts = bindParts(segmentedControl, { root: 'div', item: 'button', input: 'input', indicator: 'span' })

export type SegmentedControlRootProps = ComponentProps<typeof parts.Root>
export type SegmentedControlItemProps = ComponentProps<typeof parts.Item>

/** Holds one value out of those of its items. In a field it is the field's control. */
export function SegmentedControlRoot(props: SegmentedControlRootProps) {
  const control = useFieldControl(useContext(FieldContext))
  return (
    <parts.Root
      {...props}
      name={props.name ?? control?.name}
      disabled={props.disabled || control?.disabled}
      render={fieldControlRender(control, 'div', props.render)}
    />
  )
}

export function SegmentedControlItem(props: SegmentedControlItemProps) {
  const input = <parts.Input value={props.value} disabled={props.disabled} />
  return <parts.Item {...props} render={fieldControlRender(null, 'button', props.render, input)} />
}

export const SegmentedControlIndicator = parts.Indicator
