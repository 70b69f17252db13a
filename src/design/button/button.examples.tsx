import { MwRow } from '../layout/stacks.tsx'
import { MwIcon } from '../icons/icon.tsx'
import { MwButtonGroup } from './button-group.tsx'
import { MwButtonSpinner } from './button-spinner.tsx'
import { Button, type ButtonProps } from './button.tsx'
import { HoldButton } from './hold-button.tsx'

const VARIANTS = ['primary', 'secondary', 'outline', 'ghost', 'destructive', 'success', 'link'] as const
const SIZES = ['large', 'medium', 'small', 'extra-small'] as const
const ICON_SIZES = ['icon', 'icon-small', 'icon-extra-small'] as const

const inEachVariant = (props: ButtonProps & { readonly 'data-preview'?: string }) => (
  <MwRow>
    {VARIANTS.map(variant => (
      <Button key={variant} variant={variant} {...props}>
        {variant}
      </Button>
    ))}
  </MwRow>
)

export const examples = {
  'at rest': inEachVariant({}),
  hovered: inEachVariant({ 'data-preview': 'hover' }),
  pressed: inEachVariant({ 'data-preview': 'active' }),
  focused: inEachVariant({ 'data-preview': 'focus' }),
  disabled: inEachVariant({ disabled: true }),
  sizes: (
    <MwRow>
      {SIZES.map(size => (
        <Button key={size} size={size}>
          <MwIcon name="plus" /> {size}
        </Button>
      ))}
    </MwRow>
  ),
  'icons alone': (
    <MwRow>
      {ICON_SIZES.map(size => (
        <Button key={size} size={size} variant="ghost" aria-label="Settings">
          <MwIcon name="settings" />
        </Button>
      ))}
    </MwRow>
  ),
  'waits for its action': (
    <Button onClick={() => new Promise(resolve => setTimeout(resolve, 2000))}>
      <MwButtonSpinner />
      Save
    </Button>
  ),
  group: (
    <MwButtonGroup aria-label="Period">
      <Button variant="outline">Day</Button>
      <Button variant="outline" aria-pressed>
        Week
      </Button>
      <Button variant="outline">Month</Button>
    </MwButtonGroup>
  ),
  'held down': <HoldButton onHold={() => {}}>Hold to delete</HoldButton>,
}
