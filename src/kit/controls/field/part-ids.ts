import type { Part } from '#kit/core/parts/part.ts'
import { queueFlush } from '#kit/core/state/flush-queue.ts'

/** Keeps the element's id in a list for as long as the element is there. */
export function listId(element: HTMLElement, add: (id: string) => () => void): () => void {
  let listed = ''
  let remove = () => {}
  let isThere = true
  const update = () => {
    const id = isThere ? element.id : ''
    if (id === listed) return
    remove()
    listed = id
    remove = id ? add(id) : () => {}
  }
  const observer = new MutationObserver(update)
  observer.observe(element, { attributeFilter: ['id'] })
  queueFlush(update)
  return () => {
    isThere = false
    observer.disconnect()
    queueFlush(update)
  }
}

/** The id of a description: the first one has the plain id. */
export function descriptionId(id: string, parts: readonly Part[], key: string): string {
  const first = parts.find(({ slot }) => slot === 'description')
  return first?.key === key ? `${id}-description` : `${id}-description-${key}`
}
