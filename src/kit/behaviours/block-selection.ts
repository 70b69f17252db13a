/** Keeps a drag from selecting text; the result ends that. */
export function blockSelection(document: Document): () => void {
  const prevent = (event: Event) => event.preventDefault()
  document.addEventListener('selectstart', prevent)
  return () => document.removeEventListener('selectstart', prevent)
}
