import { backendAddress } from '../backend-address.ts'

const UPLOADS = '/api/uploads/'
const COMPLETE = /^(?:https?|blob|data):/i
/** A question mark may also stand in a file's name. */
const QUERY = /\?[\w.-]+=.*$/s

/** Where the page can load a stored upload. The query, such as "placeId=…", is for one that has none. */
export function uploadAddress(value: string, query?: string): string {
  const asked = query ? `?${query}` : ''
  if (!value || COMPLETE.test(value)) return value
  if (value.startsWith('/')) {
    if (!value.startsWith(UPLOADS)) return value
    return backendAddress(value.includes('?') ? value : value + asked)
  }
  const own = QUERY.exec(value)
  const key = own ? value.slice(0, own.index) : value
  // Anybody may have set it, and half a character can't be encoded: no screen with their picture could be drawn.
  return backendAddress(UPLOADS + encodeURIComponent(key.toWellFormed()) + (own?.[0] ?? asked))
}
