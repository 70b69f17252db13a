/** How long the browser may take to read what it downloads. It begins only after the click. */
const READ_WITHIN_MS = 60_000

/** Lets the browser save bytes as a file. */
export function saveBlob(blob: Blob, name: string): void {
  const address = URL.createObjectURL(blob)
  try {
    Object.assign(document.createElement('a'), { href: address, download: name }).click()
  } catch (error) {
    URL.revokeObjectURL(address)
    throw error
  }
  setTimeout(() => URL.revokeObjectURL(address), READ_WITHIN_MS)
}
