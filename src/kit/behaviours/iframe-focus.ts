import { inNextTask } from '#kit/core/state/later.ts'
import { containsComposed, deepActiveElement } from '#kit/core/input/page.ts'
import { focusables, follows } from './focusables.ts'

type Guards = { readonly frame: HTMLIFrameElement; readonly before: HTMLElement; readonly after: HTMLElement }

/**
 * Keeps Tab in a container that traps focus when it leaves an iframe there: the page gets no key events from inside
 * the frame, so elements beside it catch the focus.
 */
export function guardIframeFocus(container: HTMLElement, isTrapping: () => boolean): () => void {
  const { ownerDocument: document } = container
  const { defaultView: window } = document
  let guards: Guards | undefined
  let hasEnded = false

  const remove = () => {
    guards?.before.remove()
    guards?.after.remove()
    guards = undefined
  }
  const place = () => {
    const frame = deepActiveElement(document)
    if (guards || !(frame instanceof HTMLIFrameElement) || !containsComposed(container, frame) || !isTrapping()) return
    guards = { frame, before: makeGuard(document), after: makeGuard(document) }
    frame.before(guards.before)
    frame.after(guards.after)
  }
  const onLeave = () => {
    place()
    // The frame may get the focus only after this event.
    inNextTask(() => {
      if (!hasEnded) place()
    })
  }
  const onFocusIn = ({ target }: FocusEvent) => {
    const caught = guards
    remove()
    if (!caught || (target !== caught.before && target !== caught.after)) return
    const stops = focusables(container).filter(element => element !== caught.frame)
    const isAfter = (element: HTMLElement) => follows(element, caught.frame)
    const next =
      target === caught.after
        ? (stops.find(isAfter) ?? stops[0])
        : (stops.findLast(element => !isAfter(element)) ?? stops.at(-1))
    const receiver = next ?? container
    receiver.focus({ preventScroll: true })
  }

  window?.addEventListener('blur', onLeave)
  document.addEventListener('focusout', onLeave)
  document.addEventListener('focusin', onFocusIn)
  return () => {
    hasEnded = true
    remove()
    window?.removeEventListener('blur', onLeave)
    document.removeEventListener('focusout', onLeave)
    document.removeEventListener('focusin', onFocusIn)
  }
}

function makeGuard(document: Document): HTMLElement {
  const guard = document.createElement('span')
  guard.tabIndex = 0
  guard.setAttribute('aria-hidden', 'true')
  guard.style.cssText = 'position:fixed;width:1px;height:1px;opacity:0;pointer-events:none;outline:none'
  return guard
}
