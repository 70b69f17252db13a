import { bindParts } from '#kit/core/react/bind-parts.ts'
import { tabs } from './tabs.ts'

const parts = bindParts(tabs, { root: 'div', list: 'div', tab: 'button', indicator: 'span', panel: 'div' })

export const TabsRoot = parts.Root
export const TabsList = parts.List
export const TabsTab = parts.Tab
export const TabsIndicator = parts.Indicator
export const TabsPanel = parts.Panel
