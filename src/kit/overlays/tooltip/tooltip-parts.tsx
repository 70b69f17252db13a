import { bindParts } from '#kit/core/react/bind-parts.ts'
import { triggerOrFallback } from '../popup/outside-trigger.tsx'
import { popupContent, popupRoot } from '../popup/page-parts.tsx'
import { tooltip } from './tooltip.ts'

const parts = bindParts(tooltip, { trigger: 'button', content: 'div' })

export const TooltipRoot = popupRoot(tooltip)
export const TooltipTrigger = triggerOrFallback(tooltip, parts.Trigger, 'button')
export const TooltipContent = popupContent(tooltip, parts.Content)
