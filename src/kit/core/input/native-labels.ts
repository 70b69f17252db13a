import { queueFlush } from '../state/flush-queue.ts'
import { pageSingleton } from './page-singleton.ts'

const labelIds = pageSingleton('ui-sdk.label-ids@1', () => ({ count: 0 }))
/** The `aria-labelledby` that links wrote; any other value is the page's. */
const written = new WeakMap<Element, string>()

/** The labels that the browser ties to the element, in the order of the document. */
export const nativeLabels = (element: Element): readonly HTMLElement[] =>
  'labels' in element && element.labels instanceof NodeList ? [...element.labels].filter(isHtml) : []

const isHtml = (node: Node): node is HTMLElement => node instanceof HTMLElement

/** Whether the browser itself lets labels name and press the element. */
export const isLabelable = (element: Element): boolean =>
  element.matches('button, input, meter, output, progress, select, textarea')

export const controlId = (id: string) => `${id}-control`

/** Names an element by labels that the browser wouldn't tie to it, unless the page names it itself. */
export function linkNativeLabels(
  element: Element,
  labels: () => readonly Element[],
  listenOn: Element = element,
): () => void {
  let hasStopped = false
  const link = () => {
    if (!hasStopped) writeLabels(element, labels)
  }
  queueFlush(link)
  listenOn.addEventListener('focusin', link)
  return () => {
    hasStopped = true
    listenOn.removeEventListener('focusin', link)
  }
}

/** Names a group by the legends of the set that it stands in. */
export function labelByLegend(element: Element): () => void {
  if (element.matches('fieldset')) return () => {}
  return linkNativeLabels(element, () => {
    const set = element.parentElement?.closest(SETS)
    const legends = set?.querySelectorAll(':scope > legend, [data-slot="field-legend"]') ?? []
    return [...legends].filter(legend => legend.closest(SETS) === set && !legend.contains(element))
  })
}

const SETS = 'fieldset, [data-slot="field-set"]'

function writeLabels(element: Element, labels: () => readonly Element[]) {
  const current = element.getAttribute('aria-labelledby')
  const own = written.get(element)
  if (current !== null && current !== own) return
  const ids = element.hasAttribute('aria-label') ? [] : labels().map(idOf)
  if (ids.length === 0) {
    if (current !== null) element.removeAttribute('aria-labelledby')
    written.delete(element)
    return
  }
  const value = ids.join(' ')
  if (current !== value) element.setAttribute('aria-labelledby', value)
  written.set(element, value)
}

function idOf(label: Element): string {
  label.id ||= `ui-sdk-native-label-${++labelIds.count}`
  return label.id
}
