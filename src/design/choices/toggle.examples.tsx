import { MwIcon } from '../icons/icon.tsx'
import { MwRow } from '../layout/stacks.tsx'
import { MwToggleGroup, Toggle } from './toggle.tsx'

const VARIANTS = ['plain', 'outline', 'soft'] as const
const SIZES = ['large', 'medium', 'small', 'extra-small'] as const

type ToggleProps = Parameters<typeof Toggle>[0] & { readonly 'data-preview'?: string }

const inEachVariant = (props: ToggleProps) => (
  <MwRow>
    {VARIANTS.map(variant => (
      <Toggle key={variant} variant={variant} {...props}>
        {variant}
      </Toggle>
    ))}
  </MwRow>
)

export const examples = {
  'at rest': inEachVariant({}),
  hovered: inEachVariant({ 'data-preview': 'hover' }),
  pressed: inEachVariant({ defaultPressed: true }),
  'pressed, in the accent tone': inEachVariant({ defaultPressed: true, tone: 'accent' }),
  focused: inEachVariant({ 'data-preview': 'focus' }),
  disabled: inEachVariant({ disabled: true }),
  sizes: (
    <MwRow>
      {SIZES.map(size => (
        <Toggle key={size} size={size} variant="outline">
          <MwIcon name="hash" /> {size}
        </Toggle>
      ))}
    </MwRow>
  ),
  reactions: (
    <MwRow gap={1}>
      {['👍 3', '🎉 1'].map((reaction, index) => (
        <Toggle
          key={reaction}
          variant="soft"
          size="extra-small"
          shape="pill"
          tone="accent"
          defaultPressed={index === 0}
        >
          {reaction}
        </Toggle>
      ))}
    </MwRow>
  ),
  group: (
    <MwToggleGroup aria-label="View" defaultValue={['board']}>
      <Toggle value="board" aria-label="Board">
        <MwIcon name="grid" />
      </Toggle>
      <Toggle value="list" aria-label="List">
        <MwIcon name="list" />
      </Toggle>
    </MwToggleGroup>
  ),
}
