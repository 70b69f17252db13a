import { closestComposed } from '#kit/core/input/page.ts'

const MAX_LENGTH = 200
const MARK = 'data-agent-confirm'

/** What `data-agent-confirm` says of a press that nothing takes back. */
export const irreversible = (label: string): string => `${label}. This can't be undone.`

/** What a person must agree to before anything changes in these places; empty when an agent may do it alone. */
export function confirmText(elements: Iterable<Element>): string {
  const texts = Array.from(elements, element => {
    const marked = closestComposed(element, `[${MARK}]`)
    return marked && (marked.getAttribute(MARK)?.trim().slice(0, MAX_LENGTH) || 'This needs a person.')
  })
  return [...new Set(texts)].filter(text => text !== null).join('; ')
}
