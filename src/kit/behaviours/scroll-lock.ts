import { isIOS } from '#kit/core/input/page.ts'
import { setStyleProperty } from '#kit/core/parts/style-property.ts'
import { modalState } from './modal-state.ts'
import { holdShared } from './shared-hold.ts'
import { scrollGuard } from './touch-scroll-guard.ts'

type Scroller = {
  readonly element: HTMLElement
  readonly scrollbarWidth: number
  readonly padding: number
}

/** Keeps the page from scrolling, without moving its content, until every lock on it is released. */
export function lockScroll(document: Document, element?: HTMLElement): () => void {
  const unlock = holdShared(modalState.scrollLocks, document, freeze)
  const endGuard = element && isIOS() ? scrollGuard(element) : undefined
  return () => {
    unlock()
    endGuard?.()
  }
}

function measure(document: Document): Scroller {
  const element = scrollerOf(document)
  const style = getComputedStyle(element)
  const borders = parseFloat(style.borderLeftWidth) + parseFloat(style.borderRightWidth)
  const { innerWidth } = document.defaultView ?? window
  const outerWidth = element === document.body ? element.offsetWidth - borders : innerWidth
  return { element, scrollbarWidth: outerWidth - element.clientWidth, padding: parseFloat(style.paddingRight) }
}

function scrollerOf({ documentElement, body }: Document): HTMLElement {
  if (getComputedStyle(documentElement).overflowY === 'visible') return documentElement
  return /auto|scroll/.test(getComputedStyle(body).overflowY) ? body : documentElement
}

function freeze(document: Document): () => void {
  const { element, scrollbarWidth, padding } = measure(document)
  const restores = [
    setStyleProperty(element, 'overflow-x', 'hidden'),
    setStyleProperty(element, 'overflow-y', 'hidden'),
    setStyleProperty(element, 'scroll-behavior', 'auto'),
  ]
  if (scrollbarWidth > 0) {
    restores.push(
      setStyleProperty(document.documentElement, '--scrollbar-width', `${scrollbarWidth}px`),
      CSS.supports('scrollbar-gutter', 'stable')
        ? setStyleProperty(element, 'scrollbar-gutter', 'stable')
        : setStyleProperty(element, 'padding-right', `${padding + scrollbarWidth}px`),
    )
  }
  return () => restores.forEach(restore => restore())
}
