import { safeRecord, z } from '#core/zod.ts'
import { filledText } from '#modules/fields.ts'
import { fingerprint } from '#modules/infrastructure/fields.ts'

export { nodeId, viewId as viewName } from '#modules/infrastructure/fields.ts'

export const UNSAFE_KEYS: ReadonlySet<string> = new Set(['__proto__', 'prototype', 'constructor'])

export const MAX_FORM_FIELDS = 100
const MAX_POINTER = 1024
export const MAX_TEXT = 65_536

export const byteLength = (text: string) => new TextEncoder().encode(text).length

/** The keys of a form, and of what an operation is given. */
export const formFieldName = z.string().regex(/^[a-zA-Z][a-zA-Z0-9_]{0,79}$/)

export type FormValue = z.output<typeof formValue>
export const formValue = z.union([z.string().max(MAX_TEXT), z.number(), z.boolean(), z.null()])

export type FormValues = Readonly<Record<string, FormValue>>
export const viewFormSchema = safeRecord(formFieldName, formValue)
  .refine(fields => Object.keys(fields).length <= MAX_FORM_FIELDS, 'Keep the form to 100 fields.')
  .meta({ maxProperties: MAX_FORM_FIELDS })

export const readingPointer = z.string().refine(isReadingPointer, 'Use a safe JSON pointer into this reading.')

/** What a resource offers, at the version that it was read with. */
export const capabilityRef = z.strictObject({
  id: z.string().regex(/^[a-zA-Z][a-zA-Z0-9_.'-]{0,199}$/),
  version: fingerprint,
})

export const actionName = filledText(100)

/** Whether the text is a JSON pointer that leads to no object's prototype. */
function isReadingPointer(pointer: string): boolean {
  if (pointer.length > MAX_POINTER || !/^(\/([^~]|~[01])*)?$/s.test(pointer)) return false
  return !hasUnsafeSegment(pointer)
}

export const hasUnsafeSegment = (pointer: string) =>
  pointer.split('/').some(segment => UNSAFE_KEYS.has(segment.replaceAll('~1', '/').replaceAll('~0', '~')))
