import { escapeIdPart } from '#kit/behaviours/escape-id-part.ts'

export const tabId = (id: string, key: string) => `${id}-tab-${escapeIdPart(key)}`
export const panelId = (id: string, key: string) => `${id}-panel-${escapeIdPart(key)}`
