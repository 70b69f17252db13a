import { isDisabledElement } from '#kit/core/input/page.ts'

const CONTROLS = [
  ...['slider', 'color-picker', 'date-input', 'time-input'].map(slot => `[data-slot="${slot}"]`),
  'input:not([type="hidden"]):not([aria-hidden="true"])',
  'select',
  'textarea',
  '[data-slot="checkbox-group"]',
  ...['checkbox', 'switch', 'radiogroup', 'radio', 'combobox', 'slider', 'spinbutton', 'textbox', 'listbox'].map(
    role => `[role="${role}"]`,
  ),
  '[data-slot="file-input-trigger"]',
].join()

/** The element itself when it is a form control, else the first one inside it that counts. */
export const findFieldControl = (element: Element, counts: (control: Element) => boolean = () => true) =>
  [element, ...element.querySelectorAll(CONTROLS)].find(
    (candidate): candidate is HTMLElement =>
      candidate instanceof HTMLElement &&
      candidate.matches(CONTROLS) &&
      !isSingleSlider(candidate) &&
      counts(candidate),
  )

/** The thumb of a slider that has only one is the control itself. */
const isSingleSlider = (element: Element) =>
  element.matches('[data-slot="slider"]') && !element.querySelector('[data-slot="slider-thumb"][data-index="1"]')

/** Does what pressing a control's label does. */
export function activateFieldControl(control: HTMLElement, event: Event) {
  if (control.matches('[role="checkbox"], [role="switch"], [role="radio"], [type="checkbox"], [type="radio"]')) {
    if (!isDisabledElement(control)) control.focus()
    control.click()
  } else if (control.matches('button:not([role]), [role="radiogroup"]')) control.click()
  else if (control.matches('[role="group"]')) {
    const first = control.querySelector<HTMLElement>('input:not([type="hidden"])')
    ;(first ?? control.querySelector<HTMLElement>('[tabindex="0"]'))?.focus()
  } else control.focus()
  event.preventDefault()
}
