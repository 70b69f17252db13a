import { bindParts } from '#kit/core/react/bind-parts.ts'
import { collapsible } from './collapsible.ts'

const parts = bindParts(collapsible, { root: 'div', trigger: 'button', panel: 'div' })

export const CollapsibleRoot = parts.Root
export const CollapsibleTrigger = parts.Trigger
export const CollapsiblePanel = parts.Panel
