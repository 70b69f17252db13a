import { searchDayRange } from './day-range.ts'

const KINDS = ['file', 'image', 'link', 'gif'] as const
export type SearchedKind = (typeof KINDS)[number]

export type SearchQuery = {
  /** The words that are no filters. */
  readonly text: string
  readonly from: readonly string[]
  readonly in: readonly string[]
  readonly mentions: readonly string[]
  readonly has: readonly SearchedKind[]
  /** In milliseconds since the epoch. */
  readonly before?: number
  readonly after?: number
}

const FILTER = /(^|\s)(from|mentions|in|has|before|after|during):(\S+)/gi

/** Takes the filters out of a search, such as `launch from:@ann has:images before:2027-05-01`. */
export function parseSearchQuery(query: string, timeZone = 'UTC', now = Date.now()): SearchQuery {
  const names = { from: [] as string[], in: [] as string[], mentions: [] as string[] }
  const has: SearchedKind[] = []
  let [after, before] = [0, Infinity]

  const rest = query.replace(FILTER, (_, _space, name: string, word: string) => {
    const key = name.toLowerCase()
    const value = word.replace(/^[@#]/, '').toLowerCase()
    if (key === 'from' || key === 'in' || key === 'mentions') {
      if (value) names[key].push(value)
    } else if (key === 'has') {
      has.push(...KINDS.filter(kind => value === kind || value === `${kind}s`))
    } else {
      const day = searchDayRange(value, timeZone, now)
      if (day && key !== 'after') before = Math.min(before, key === 'before' ? day.start : day.end)
      if (day && key !== 'before') after = Math.max(after, key === 'after' ? day.end : day.start)
    }
    return ' '
  })

  return {
    text: rest.replace(/\s+/g, ' ').trim(),
    ...names,
    has,
    ...(before < Infinity && { before }),
    ...(after > 0 && { after }),
  }
}
