import type { Store } from '#kit/core/state/store.ts'

/** Keeps `named` in step with whether the page named the content itself. */
export function watchName(element: HTMLElement, store: Store<{ named: boolean }>): () => void {
  const read = () => store.set({ named: element.hasAttribute('aria-label') })
  const observer = new MutationObserver(read)
  read()
  observer.observe(element, { attributeFilter: ['aria-label'] })
  return () => observer.disconnect()
}
