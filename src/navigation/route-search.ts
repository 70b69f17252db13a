import { z } from '#core/zod.ts'

// What stands behind the question mark of an address. A value that doesn't fit counts as absent, so that an old or
// mistyped link still opens its page.

const text = z.string().optional().catch(undefined)
/** In an address every value is a text. */
const flag = z.stringbool({ truthy: ['true'], falsy: ['false'] }).or(z.boolean())

export const channelTab = z.enum(['overview', 'tickets', 'pullRequests', 'outputs', 'scheduled', 'infrastructure'])
export type ChannelTab = z.output<typeof channelTab>

export const rootSearch = z.object({ ff: text, settings: text, settingsAnchor: text })
export const messageSearch = z.object({ thread: text, message: text })
export const channelSearch = messageSearch.extend({ tab: channelTab.optional().catch(undefined), card: text })
export const changeSearch = z.object({ change: text, fromHealth: flag.optional().catch(undefined) })

/** For the router, whose own reading would turn the text "12" into a number. */
export const parseSearch = (query: string): Record<string, unknown> => Object.fromEntries(new URLSearchParams(query))

export function stringifySearch(search: Readonly<Record<string, unknown>>): string {
  const given = Object.entries(search).filter(([, value]) => value !== undefined)
  const query = new URLSearchParams(given.map(([name, value]) => [name, String(value)])).toString()
  return query && `?${query}`
}
