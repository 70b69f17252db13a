import { isRecord } from '#core/json-schema.ts'
import { Badge } from '#design/indicators/badge.tsx'
import { oneOf, textOf } from '../bindings.ts'
import { BADGE_VARIANTS } from './tones.ts'

/** The badge that belongs to a card or to a row. */
export const partBadge = (badge: unknown, size?: 'small') =>
  isRecord(badge) && (
    <Badge variant={oneOf(badge.variant, BADGE_VARIANTS, 'secondary')} size={size}>
      {textOf(badge.label)}
    </Badge>
  )
