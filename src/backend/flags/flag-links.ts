import { lookUp } from '#src/lib/look-up.ts'
import { flagKeys, type FlagKey } from './flag-catalogue.ts'
import type { FlagOverrides } from './flag-overrides.ts'

// Developers hand each other overrides in a link: `ff=changes:1,health:0`.

const VALUES: Readonly<Record<string, boolean>> = { 1: true, true: true, on: true, 0: false, false: false, off: false }

/** Reads `ff` of a query. */
export function parseFlagParam(query: string): { readonly reset: boolean; readonly overrides: FlagOverrides } {
  const overrides: Partial<Record<FlagKey, boolean>> = {}
  let reset = false
  for (const entry of (new URLSearchParams(query).get('ff') ?? '').split(',').map(text => text.trim())) {
    if (entry === 'reset' || entry === 'clear') reset = true
    const [name, word = '1'] = entry.split(':')
    const value = lookUp(VALUES, word)
    for (const key of flagKeys) if (value !== undefined && (name === key || name === 'all')) overrides[key] = value
  }
  return { reset, overrides }
}

/** The query of an address that holds `ff`: with hash routes it stands in the hash. */
export function flagQuery({ hash, search }: Pick<URL, 'hash' | 'search'>): string {
  const [, query = ''] = splitHash(hash) ?? []
  return new URLSearchParams(query).has('ff') ? query : search
}

export function flagShareUrl(address: string, overrides: FlagOverrides): string {
  const entries = flagKeys.flatMap(key => (overrides[key] === undefined ? [] : `${key}:${Number(overrides[key])}`))
  const withFlags = (query: string) => {
    const params = new URLSearchParams(query)
    params.delete('ff')
    if (entries.length > 0) params.set('ff', entries.join(','))
    return params.toString()
  }
  const url = new URL(address)
  const hash = splitHash(url.hash)
  if (!hash) {
    url.search = withFlags(url.search)
    return url.href
  }
  const query = withFlags(hash[1])
  url.searchParams.delete('ff')
  url.hash = hash[0] + (query && `?${query}`)
  return url.href
}

/** Route and query of a hash that holds a route. */
function splitHash(hash: string): readonly [route: string, query: string] | undefined {
  if (!hash.startsWith('#/')) return undefined
  const mark = hash.indexOf('?')
  return mark < 0 ? [hash, ''] : [hash.slice(0, mark), hash.slice(mark + 1)]
}
