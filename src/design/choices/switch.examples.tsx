import type { ComponentProps } from 'react'
import { MwRow } from '../layout/stacks.tsx'
import { MwSwitchThumb, Switch } from './switch.tsx'

type SwitchProps = ComponentProps<typeof Switch> & { readonly 'data-preview'?: string }

const inEachState = (props: SwitchProps) => (
  <MwRow gap={4}>
    {[false, true].map(checked => (
      <Switch key={String(checked)} defaultChecked={checked} aria-label={checked ? 'On' : 'Off'} {...props}>
        <MwSwitchThumb />
      </Switch>
    ))}
  </MwRow>
)

export const examples = {
  'at rest': inEachState({}),
  hovered: inEachState({ 'data-preview': 'hover' }),
  pressed: inEachState({ 'data-preview': 'active' }),
  focused: inEachState({ 'data-preview': 'focus' }),
  disabled: inEachState({ disabled: true }),
}
