import { parsePointer } from '#src/agent/surfaces/data-pointer.ts'
import type { ViewDefinition } from '../../format/view-definition.ts'
import { type FormValues, formValue, viewFormSchema } from '../../format/view-fields.ts'
import type { Reading } from '../reading.ts'

/** Fills a form with what a reading says. */
export function formValuesFromReading({ form, formSource }: ViewDefinition, { data }: Reading): FormValues {
  const mapped = Object.entries(formSource?.fields ?? {}).map(([field, { path }]) => [field, path] as const)
  const lookup = formSource?.lookup
  const filled = [...mapped, ...(lookup ? [[lookup.field, lookup.path] as const] : [])].map(([field, path]) => {
    const { data: value, success } = formValue.safeParse(valueAt(data, path, field))
    if (success) return [field, value]
    throw new Error(`The reading cannot fill ${field}. This form needs a text, number, checkbox or empty value.`)
  })
  return viewFormSchema.parse({ ...form, ...Object.fromEntries(filled) })
}

function valueAt(data: unknown, path: string, field: string): unknown {
  return (path === '' ? [] : keysOf(path)).reduce<unknown>((value, key) => {
    // The length of a list is no value that the reading tells.
    const isKnown = !Array.isArray(value) || key !== 'length'
    if (typeof value === 'object' && value !== null && isKnown && Object.hasOwn(value, key)) {
      return (value as Readonly<Record<string, unknown>>)[key]
    }
    throw new Error(`The reading has no value for ${field}. Ask in chat to update this form.`)
  }, data)
}

/** "/" alone names an empty key here, as JSON pointers have it. */
const keysOf = (path: string) => (path === '/' ? [''] : parsePointer(path))
