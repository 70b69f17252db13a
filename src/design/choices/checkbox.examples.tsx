import type { ComponentProps } from 'react'
import { MwRow } from '../layout/stacks.tsx'
import { Checkbox, MwCheckboxIndicator } from './checkbox.tsx'

type CheckboxProps = ComponentProps<typeof Checkbox> & { readonly 'data-preview'?: string }

const inEachState = (props: CheckboxProps) => (
  <MwRow gap={4}>
    {([false, true, 'indeterminate'] as const).map(checked => (
      <Checkbox key={String(checked)} defaultChecked={checked} aria-label={`Checked: ${checked}`} {...props}>
        <MwCheckboxIndicator />
      </Checkbox>
    ))}
  </MwRow>
)

export const examples = {
  'at rest': inEachState({}),
  accent: inEachState({ variant: 'accent' }),
  hovered: inEachState({ 'data-preview': 'hover' }),
  pressed: inEachState({ 'data-preview': 'active' }),
  focused: inEachState({ 'data-preview': 'focus' }),
  invalid: inEachState({ 'aria-invalid': true }),
  disabled: inEachState({ disabled: true }),
}
