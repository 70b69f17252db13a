import { nearestFieldRoot } from '#kit/controls/field/field-roots.ts'
import type { AgentEntry, ShownPart } from './shown-component.ts'
import { connectedParts } from './shown-component.ts'
import { surroundingsOf } from './surroundings.ts'

const SECRET_WORDS = /(?:^|\s)(?:password|current-password|new-password|one-time-code|cc-[a-z-]+)(?:\s|$)/i

/** Notes whether the component's values are private, and whether agents may know of it at all. */
export function notePrivacy(entry: AgentEntry, parts: readonly ShownPart[], all: Iterable<AgentEntry>) {
  entry.isSecret ||= parts.some(({ el }) => isSecretInput(el) || surroundingsOf(el).isSecret)
  if (entry.component === 'field')
    entry.isSecret ||= parts.some(part => part.slot === 'root' && holdsSecret(part.el, all))
  entry.isOffLimits =
    parts.some(({ el }) => surroundingsOf(el).isOffLimits) ||
    (parts.length > 0 && parts.every(({ el }) => el instanceof HTMLInputElement && el.type === 'hidden'))
}

function isSecretInput(element: Element): boolean {
  if (!element.matches('input, textarea, select')) return false
  return SECRET_WORDS.test(`${element.getAttribute('type') ?? ''} ${element.getAttribute('autocomplete') ?? ''}`)
}

/** Whether the field's own control is private, not one of a field inside it. */
function holdsSecret(field: Element, all: Iterable<AgentEntry>): boolean {
  const isOwn = (element: Element) => field.contains(element) && nearestFieldRoot(element) === field
  const controls = field.querySelectorAll('input, textarea, select')
  if (
    Array.from(controls).some(control => (isSecretInput(control) || surroundingsOf(control).isSecret) && isOwn(control))
  )
    return true
  for (const { isSecret, component, instance } of all) {
    const other = isSecret && component !== 'field' ? instance.deref() : undefined
    if (other && connectedParts(other).some(({ el }) => isOwn(el))) return true
  }
  return false
}
