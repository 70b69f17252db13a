/** What this computer remembers under a key; null where there is nothing, or no storage. */
export function readStored(key: string): string | null {
  try {
    return localStorage.getItem(key)
  } catch {
    return null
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
