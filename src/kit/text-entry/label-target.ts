import { activateFieldControl, findFieldControl } from '#kit/controls/field/find-field-control.ts'
import { isDisabledElement } from '#kit/core/input/page.ts'

const INTERACTIVE = 'a[href], button, input, select, textarea'

/** The control that the label stands for and that the browser doesn't tie to it by itself. */
export function labelTarget(label: HTMLElement): HTMLElement | undefined {
  const native = nativeControl(label)
  const id = label.getAttribute('for')
  if (id === null) return native ? undefined : findFieldControl(label)
  const root = label.getRootNode()
  const start = root instanceof Document || root instanceof DocumentFragment ? root.getElementById(id) : null
  const target = start && findFieldControl(start)
  return target && !(native === start && target === start) ? target : undefined
}

export const nativeControl = (label: HTMLElement) => (label instanceof HTMLLabelElement ? label.control : null)

/** A second click in a row selects no text, except where the person presses a control. */
export function onLabelMouseDown(event: MouseEvent, label: HTMLElement) {
  if (event.detail > 1 && !isOnControl(event, label, labelTarget(label))) event.preventDefault()
}

/** Does for the label's control what the browser does for native ones. */
export const pressLabel = (event: Event, label: HTMLElement) =>
  pressLabelOf(labelTarget(label) ?? unfocusableControl(label), event, label)

export function pressLabelOf(control: HTMLElement | undefined, event: Event, label: HTMLElement) {
  if (!control || isDisabledElement(control) || isOnControl(event, label, control)) return
  activateFieldControl(control, event)
}

/** The browser ties it to the label, but a press on the label doesn't reach it. */
export function unfocusableControl(label: HTMLElement) {
  const control = nativeControl(label)
  return control && control.tabIndex < 0 && !control.hasAttribute('tabindex') ? control : undefined
}

function isOnControl({ target }: Event, label: HTMLElement, control: HTMLElement | undefined): boolean {
  if (!(target instanceof Element)) return false
  if (control?.contains(target) && !control.contains(label)) return true
  const interactive = target.closest(INTERACTIVE)
  return interactive !== null && interactive !== label && label.contains(interactive)
}
