import type { ComponentProps } from 'react'
import { MwIcon } from '../icons/icon.tsx'
import { MwSegmentedControlItem, SegmentedControl } from './segmented-control.tsx'

const access = (props: ComponentProps<typeof SegmentedControl>) => (
  <SegmentedControl aria-label="Who can see it" defaultValue="open" {...props}>
    <MwSegmentedControlItem value="open">Everybody</MwSegmentedControlItem>
    <MwSegmentedControlItem value="private">
      <MwIcon name="lock" size="small" /> Members
    </MwSegmentedControlItem>
    <MwSegmentedControlItem value="nobody" disabled>
      Nobody
    </MwSegmentedControlItem>
  </SegmentedControl>
)

export const examples = {
  medium: access({}),
  small: access({ size: 'small' }),
  'follows the pointer': access({ followHover: true }),
  vertical: access({ orientation: 'vertical' }),
  'nothing chosen': access({ defaultValue: undefined }),
  disabled: access({ disabled: true }),
}
