import { MwIcon } from '../icons/icon.tsx'
import { MwRow } from '../layout/stacks.tsx'
import { Badge } from './badge.tsx'

const VARIANTS = ['primary', 'secondary', 'success', 'warning', 'destructive', 'outline'] as const

export const examples = {
  variants: (
    <MwRow>
      {VARIANTS.map(variant => (
        <Badge key={variant} variant={variant}>
          {variant}
        </Badge>
      ))}
    </MwRow>
  ),
  small: (
    <MwRow>
      {VARIANTS.map(variant => (
        <Badge key={variant} variant={variant} size="small">
          {variant}
        </Badge>
      ))}
    </MwRow>
  ),
  'with an icon': (
    <Badge>
      <MwIcon name="tag" size="small" /> question
    </Badge>
  ),
}
