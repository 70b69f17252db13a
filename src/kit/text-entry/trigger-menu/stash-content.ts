import type { Store } from '#kit/core/store.ts'

/** Keeps an element's children out of the document until they are to be read: live regions speak what comes in. */
export function stashContent(element: HTMLElement, store: Store, isWanted: () => boolean): () => void {
  const content = element.ownerDocument.createDocumentFragment()
  content.append(...element.childNodes)
  const update = () => {
    if (isWanted()) element.append(content)
    else content.append(...element.childNodes)
  }
  update()
  const unsubscribe = store.subscribe(update)
  return () => {
    unsubscribe()
    element.append(content)
  }
}
