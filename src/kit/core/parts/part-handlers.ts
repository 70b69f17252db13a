import type { Lenient } from '../declaring/lenient.ts'
import type { Part, PartView } from './part.ts'

export type PartHandlers = { readonly [type: string]: (event: Event) => void }
type Handlers = { readonly [type: string]: Lenient<[event: Event, view: PartView], void> | undefined }

/** The part's listeners by event type, the same ones every time. */
export function partHandlers(part: Part): PartHandlers {
  part.handlers ??= Object.fromEntries(
    part.declared.eventTypes.map(type => [type, (event: Event) => handlePartEvent(part, type, event)]),
  )
  return part.handlers
}

export function handlePartEvent(part: Part, type: string, event: Event) {
  if (event.defaultPrevented) return
  const { spec } = part.declared
  const handlers: Handlers | undefined = spec.on
  const handler = handlers?.[type]
  if (handler) {
    if (!type.startsWith('key') || isTyped(event)) handler(event, part)
    return
  }
  part.owner.sleep?.wake()
  spec.press?.(part, event)
}

/** Whether the key event belongs to an input method's composition. */
export const isComposing = (event: KeyboardEvent) => event.isComposing || event.keyCode === 229

/** Browsers send key events without a key when they fill in a form. */
const isTyped = (event: Event) =>
  'key' in event && typeof event.key === 'string' && !isComposing(event as KeyboardEvent)
