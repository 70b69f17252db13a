import type { IconName } from '#design/icons/icon.tsx'
import { lookUp } from '#src/lib/look-up.ts'

export const MAX_QUERY_CHARS = 200
const MAX_ITEMS = 8
const WEEK_MS = 7 * 24 * 3_600_000

export type SearchOption = {
  /** Takes the place of the last word. */
  readonly value: string
  readonly label: string
  readonly hint?: string
  readonly icon?: IconName
}
type SearchSuggestions = { readonly heading: string; readonly items: readonly SearchOption[] }

const filter = (value: string, hint: string, icon: IconName): SearchOption => ({ value, label: value, hint, icon })

export const searchFilterOptions: readonly SearchOption[] = [
  filter('from:', 'user', 'person'),
  filter('mentions:', 'user', 'mention'),
  filter('has:', 'link, file or image', 'attach'),
  filter('in:', 'channel', 'hash'),
  filter('before:', 'date', 'calendar'),
  filter('after:', 'date', 'calendar'),
  filter('during:', 'date', 'calendar'),
]

const HAS = ['link', 'file', 'image', 'gif']

type Sources = { readonly people: readonly string[]; readonly channels: readonly string[] }
type Values = {
  readonly heading: string
  readonly icon: IconName
  readonly of: (sources: Sources) => readonly (string | Pick<SearchOption, 'label' | 'hint'>)[]
}

const days = (): ReturnType<Values['of']> => [
  'today',
  'yesterday',
  { label: localDate(new Date(Date.now() - WEEK_MS)), hint: 'or any YYYY-MM-DD' },
]
const valuesOf: Readonly<Record<string, Values>> = {
  from: { heading: 'From user', icon: 'person', of: ({ people }) => people },
  mentions: { heading: 'Mentions user', icon: 'mention', of: ({ people }) => people },
  in: { heading: 'In channel', icon: 'hash', of: ({ channels }) => channels },
  has: { heading: 'Message contains', icon: 'attach', of: () => HAS },
  before: { heading: 'Before', icon: 'calendar', of: days },
  after: { heading: 'After', icon: 'calendar', of: days },
  during: { heading: 'During', icon: 'calendar', of: days },
}

export const lastWordOf = (text: string): string => text.slice(text.lastIndexOf(' ') + 1)

/** Whether words end in one that is also a filter's name, such as "any signal in". */
export const endsLikeFilter = (text: string, word: string): boolean =>
  text.trim() !== word && lookUp(valuesOf, word.toLowerCase()) !== undefined

/** What can take the place of the last word: a filter, or the value of one. */
export function searchSuggestions(
  text: string,
  word: string,
  people: readonly string[],
  channels: readonly string[],
): SearchSuggestions {
  const [, name = '', typed = ''] = /^([a-z]+):(\S*)$/i.exec(word) ?? []
  const key = name.toLowerCase()
  const values = lookUp(valuesOf, key)
  if (!values) {
    const isOffered = text === '' || word !== ''
    return { heading: 'Search options', items: isOffered ? searchFilterOptions.filter(startsWith(word)) : [] }
  }
  const items = values
    .of({ people, channels })
    .map(given => (typeof given === 'string' ? { label: given } : given))
    // A filter ends at the first blank, so the rest of such a name would be searched for.
    .filter(({ label }) => !/\s/.test(label))
    .map(option => ({ ...option, value: option.label }))
    .filter(startsWith(typed.replace(/^[@#]/, '')))
    .slice(0, MAX_ITEMS)
    .map(option => ({ ...option, value: `${key}:${option.label}`, icon: values.icon }))
  return { heading: values.heading, items }
}

/** More than what is there already. */
const startsWith = (start: string) => {
  const wanted = start.toLowerCase()
  return ({ value }: Pick<SearchOption, 'value'>) => {
    const offered = value.toLowerCase()
    return offered.startsWith(wanted) && offered !== wanted
  }
}

/** The text with the picked value; what belongs to a filter is typed right after it. */
export function withSuggestion(text: string, value: string): string {
  const before = text.slice(0, text.length - lastWordOf(text).length)
  return (before + value + (value.endsWith(':') ? '' : ' ')).slice(0, MAX_QUERY_CHARS)
}

const localDate = (date: Date) =>
  [date.getFullYear(), date.getMonth() + 1, date.getDate()].map(part => String(part).padStart(2, '0')).join('-')
