import { takesTab } from './focusables.ts'

const CONTENT =
  'a[href],button,input:not([type="hidden"]),select,textarea,iframe,summary,' +
  '[contenteditable]:not([contenteditable="false"]),[tabindex]'

type TabStopOptions = {
  /** Nothing stops at the container while it holds something focusable. */
  readonly skipWhenHolding?: boolean
  /** Nothing stops at the container while it isn't wanted. */
  readonly skipWhenUnwanted?: boolean
}
export type TabStopWatch = {
  /** Asks again whether the container is wanted as a tab stop. */
  readonly check: () => void
  readonly stop: () => void
}

/** Lets the keyboard reach a container, such as one that scrolls, while nothing inside it can be focused. */
export function watchTabStop(
  container: HTMLElement,
  wanted: () => boolean,
  { skipWhenHolding = false, skipWhenUnwanted = false }: TabStopOptions = {},
): TabStopWatch {
  let isHolding = holdsContent(container, container)
  let written: string | null = null

  const write = (next: string | null) => {
    // Another value is the page's own.
    if (next === written || container.getAttribute('tabindex') !== written) return
    written = next
    if (next === null) container.removeAttribute('tabindex')
    else container.setAttribute('tabindex', next)
  }
  const check = () => {
    const isWanted = wanted()
    if (isWanted && !isHolding) write('0')
    else write(skipWhenHolding || (skipWhenUnwanted && !isWanted) ? '-1' : null)
  }
  const observer = new MutationObserver(records => {
    const wasHolding = isHolding
    const mayHaveLost = records.some(({ type, removedNodes }) => type === 'attributes' || removedNodes.length > 0)
    if (isHolding && !mayHaveLost) return
    isHolding = records.some(bringsContent) || (isHolding && holdsContent(container, container))
    if (isHolding !== wasHolding) check()
  })
  const bringsContent = ({ type, target, addedNodes }: MutationRecord) =>
    (type === 'attributes' ? [target] : [...addedNodes]).some(
      node => node !== container && (isContent(node, container) || holdsContent(node, container)),
    )

  check()
  observer.observe(container, {
    subtree: true,
    childList: true,
    attributeFilter: ['tabindex', 'disabled', 'href', 'contenteditable', 'inert'],
  })
  return {
    check,
    stop: () => {
      observer.disconnect()
      write(null)
    },
  }
}

const holdsContent = (node: Node, container: Element): boolean =>
  node instanceof Element && [...node.querySelectorAll(CONTENT)].some(element => isContent(element, container))

function isContent(node: Node, container: Element): boolean {
  if (!(node instanceof HTMLElement) || !node.matches(CONTENT)) return false
  if (!takesTab(node) || node.matches(':disabled')) return false
  const inert = node.closest('[inert]')
  return !inert || inert === container || !container.contains(inert)
}
