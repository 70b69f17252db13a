import { bindParts } from '#kit/core/react/bind-parts.ts'
import { triggerOrFallback } from '../popup/outside-trigger.tsx'
import { popupContent, popupRoot } from '../popup/page-parts.tsx'
import { hoverCard } from './hover-card.ts'

const parts = bindParts(hoverCard, { trigger: 'a', content: 'div' })

export const HoverCardRoot = popupRoot(hoverCard)
export const HoverCardTrigger = triggerOrFallback(hoverCard, parts.Trigger, 'a')
export const HoverCardContent = popupContent(hoverCard, parts.Content)
