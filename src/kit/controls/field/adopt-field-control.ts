import { isLabelable } from '#kit/core/input/native-labels.ts'
import type { Store } from '#kit/core/state/store.ts'
import { fieldControlAttrs, type FieldState, isMadeByKit } from './field-control-attributes.ts'

/** What the field wrote, and what stood there. */
type Written = Map<string, { readonly value: string; readonly before: string | null }>

/** Notes what the field's label must know of the control. */
export function noteControl(store: Store<FieldState>, control: HTMLElement | undefined) {
  const namedByContent = control?.matches('button:not([role])') ?? false
  store.set({
    controlId: control?.id || null,
    labelable: !control || (isLabelable(control) && !namedByContent),
    namedByContent,
  })
}

/** Ties a control to its field that doesn't do so itself. `update` looks for the control again. */
export function adoptFieldControl(
  fieldId: string,
  store: Store<FieldState>,
  findControl: () => HTMLElement | undefined,
) {
  let adopted: HTMLElement | undefined
  let written: Written = new Map()
  /** All ids by which the field has described the control. */
  const descriptions = new Set<string>()
  const observer = new MutationObserver(() => update())

  const release = () => {
    observer.disconnect()
    for (const name of written.keys()) if (adopted) giveBack(adopted, name, written)
    written = new Map()
    descriptions.clear()
    adopted = undefined
  }
  const ownDescription = (control: HTMLElement) =>
    (control.getAttribute('aria-describedby') ?? '')
      .split(/\s+/)
      .filter(id => id && !descriptions.has(id) && !id.startsWith(`${fieldId}-`))
      .join(' ')

  const update = () => {
    const control = findControl()
    if (control !== adopted) release()
    if (!control) return noteControl(store, control)
    if (!adopted) observer.observe(control, { attributeFilter: ['id', 'aria-describedby'] })
    adopted = control
    if (!control.id) put(control, 'id', `${fieldId}-control`, written)
    noteControl(store, control)

    const state = store.get()
    for (const id of [...state.descriptions, ...state.errors]) descriptions.add(id)
    const describedBy = ownDescription(control)
    const attributes = fieldControlAttrs(fieldId, state, { id: control.id, describedBy })
    const name = control.matches('input, select, textarea') ? state.name || null : null
    // The field's label would win over the page's own name.
    const label = control.hasAttribute('aria-label') ? null : attributes['aria-labelledby']
    for (const [attribute, value] of Object.entries({ ...attributes, name, 'aria-labelledby': label })) {
      if (typeof value !== 'string') giveBack(control, attribute, written)
      else put(control, attribute, value, written, attribute === 'aria-describedby' ? describedBy : undefined)
    }
  }
  return { update, release }
}

function put(control: HTMLElement, name: string, value: string, written: Written, own?: string) {
  const current = control.getAttribute(name)
  if (current === value) return
  const earlier = written.get(name)
  const isOurs = earlier !== undefined && earlier.value === current
  if (current && !isOurs && isThePages(name, current)) return
  written.set(name, { value, before: (own ?? (isOurs ? earlier.before : current)) || null })
  control.setAttribute(name, value)
}

const isThePages = (name: string, value: string) =>
  name === 'name' || (name === 'aria-labelledby' && !isMadeByKit(value))

function giveBack(control: HTMLElement, name: string, written: Written) {
  const own = written.get(name)
  written.delete(name)
  if (!own || control.getAttribute(name) !== own.value) return
  if (own.before === null) control.removeAttribute(name)
  else control.setAttribute(name, own.before)
}
