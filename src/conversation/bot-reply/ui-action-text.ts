import { isRecord } from '#core/json-schema.ts'
import type { A2uiAction } from '#src/agent/surfaces/surface-host.ts'

/** What a person says by using a bot's surface. */
export function uiActionText({ action }: A2uiAction, messages: readonly unknown[]): string {
  const { name, sourceComponentId, context } = action
  const { option, ...rest } = context
  const source = componentsOf(messages).findLast(({ id }) => id === sourceComponentId)
  const entries = Object.entries(rest)
    .filter(([, value]) => value !== undefined && value !== null && value !== '')
    .map(([key, value]) => `${key}: ${typeof value === 'string' ? value : JSON.stringify(value)}`)
  const said = pickedText(source, option) ?? textOf(source?.label) ?? name.replaceAll('_', ' ')
  return entries.length > 0 ? `${said} (${entries.join(', ')})` : said
}

const componentsOf = (messages: readonly unknown[]) =>
  messages
    .filter(isRecord)
    .flatMap(({ createSurface, updateComponents }) => [createSurface, updateComponents])
    .filter(isRecord)
    .flatMap(({ components }) => listOf(components))

function pickedText(source: Readonly<Record<string, unknown>> | undefined, option: unknown): string | undefined {
  if (source?.component !== 'Choice') return undefined
  const title = textOf(listOf(source.options).find(({ id }) => id === option)?.title)
  return title && `Picked ${title}`
}

const listOf = (value: unknown) => (Array.isArray(value) ? value.filter(isRecord) : [])
const textOf = (value: unknown) => (typeof value === 'string' && value ? value : undefined)
