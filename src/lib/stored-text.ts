/** What this computer remembers under a key; null where there is nothing, or no storage. */
export function readStored(key: string): string | null {
  try {
    return localStorage.getItem(key)
  } catch {
    return null
  }
}

/** What follows the prefix in the keys that begin with it. */
export function storedUnder(prefix: string): string[] {
  try {
    return Object.keys(localStorage).flatMap(key => (key.startsWith(prefix) ? key.slice(prefix.length) : []))
  } catch {
    return [] // the storage is blocked
  }
}

/** Takes a key away, with what stood under it. */
export function removeStored(key: string): void {
  try {
    localStorage.removeItem(key)
  } catch {
    // nothing was stored either
  }
}

/** Without storage it lasts no longer than the page. */
export function store(key: string, text: string): void {
  try {
    localStorage.setItem(key, text)
  } catch {
    // the storage is blocked or full
  }
}
