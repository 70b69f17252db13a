import { isRecord } from '#core/json-schema.ts'
import { actionOf, boundField, boundPath, valueProperty } from '../../format/component-bindings.ts'
import type { OperationInput } from '../../format/operation-input.ts'
import type { ViewComponent } from '../../format/view-components.ts'
import type { ViewDefinition } from '../../format/view-definition.ts'
import type { FormValue, FormValues } from '../../format/view-fields.ts'
import { looksSecret, sensitiveWordPattern } from '../looks-secret.ts'
import type { Reading } from '../reading.ts'
import { formValuesFromReading } from './form-values.ts'

/** A value that a person reads before it is sent. */
export type ReviewValue = { readonly label: string; readonly value: FormValue; readonly previous?: FormValue }

const REDACTED = '[redacted]'

/** They say over which reading an edit was made, and tell a person nothing. */
const BASELINE_KEYS: ReadonlySet<string> = new Set([
  'etag',
  'expectedEtag',
  'rowToken',
  'rowTokens',
  'rowId',
  'fingerprint',
  'appId',
  'resourceId',
  'cursor',
  'previousCursor',
])

/** All that an action will send, beside what an edit began with. */
export function reviewValues(
  view: ViewDefinition,
  componentId: string,
  input: OperationInput,
  baseline: Reading | undefined,
): readonly ReviewValue[] {
  const earlier = view.formSource && baseline ? formValuesFromReading(view, baseline) : {}
  const component = view.components.find(({ id }) => id === componentId)
  const action = component && actionOf(component)
  const event = isRecord(action) ? action.event : undefined
  const template = isRecord(event) ? event.context : undefined

  const rowsOf = (value: unknown, authored: unknown, keys: readonly string[]): readonly ReviewValue[] => {
    const label = keys.join('.')
    if (typeof value !== 'object' || value === null)
      return reviewValue(view, earlier, label, value as FormValue, authored)
    const entries = Object.entries(value)
    if (entries.length === 0 && keys.length > 0) return [{ label, value: JSON.stringify(value) }]
    return entries.flatMap(([key, inside]) => rowsOf(inside, entryOf(authored, key), [...keys, key]))
  }
  return rowsOf(input, template, [])
}

const entryOf = (authored: unknown, key: string): unknown =>
  typeof authored === 'object' && authored !== null && Object.hasOwn(authored, key)
    ? (authored as Readonly<Record<string, unknown>>)[key]
    : undefined

function reviewValue(
  { components, formSource }: ViewDefinition,
  earlier: FormValues,
  keys: string,
  value: FormValue,
  authored: unknown,
): readonly ReviewValue[] {
  const path = boundPath(authored)
  const mapped = formSource?.fields ?? {}
  const field = path === undefined ? (Object.hasOwn(mapped, keys) ? keys : undefined) : boundField(authored)
  const source = field !== undefined && Object.hasOwn(mapped, field) ? mapped[field] : undefined
  const lastKey = source?.path.split('/').at(-1)
  if (source?.readOnly && lastKey !== undefined && BASELINE_KEYS.has(lastKey)) return []

  const boundTo = field === undefined ? path : `/form/${field}`
  const control = components.find(component => isControlOf(component, boundTo))
  const isPrivate =
    value === REDACTED ||
    sensitiveWordPattern.test(keys) ||
    (control && (control.sensitive === true || looksSecret(control)))
  const previous = field !== undefined && Object.hasOwn(earlier, field) ? earlier[field] : undefined
  const label = typeof control?.label === 'string' ? control.label : lastKey === 'key' ? 'Key' : keys
  return [
    {
      label,
      value: isPrivate ? REDACTED : value,
      ...(previous !== undefined && { previous: isPrivate ? REDACTED : previous }),
    },
  ]
}

function isControlOf(component: ViewComponent, path: string | undefined): boolean {
  const property = valueProperty(component)
  return path !== undefined && property !== undefined && boundPath(component[property]) === path
}
