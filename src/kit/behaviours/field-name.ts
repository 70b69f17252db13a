import { deepEqualValues } from '#kit/core/state/equality.ts'
import type { Attributes } from '#kit/core/parts/part.ts'
import type { Store } from '#kit/core/state/store.ts'
import { nativeLabels } from '#kit/core/input/native-labels.ts'
import { batchSet } from './batch-set.ts'

/** How a field is labelled: by elements with these ids, or by a text. */
export type FieldName = { readonly labelledBy: string } | { readonly label: string }

/** Notes how the field is labelled now, so that its list can take the same name. */
export function readFieldName(element: Element, store: Store<{ fieldName: FieldName | null }>, id: string) {
  batchSet(store, partial => {
    const fieldName = fieldNameOf(element, id)
    if (!deepEqualValues(fieldName, store.get().fieldName)) partial.fieldName = fieldName
  })
}

/** Names a list or popup by the component's own label, else as its field is named. */
export function listNameAttrs(
  { labeled, fieldName }: { readonly labeled?: boolean; readonly fieldName: FieldName | null },
  id: string,
): Attributes {
  if (labeled) return { 'aria-labelledby': `${id}-label` }
  if (!fieldName) return { 'aria-labelledby': `${id}-input` }
  return 'label' in fieldName ? { 'aria-label': fieldName.label } : { 'aria-labelledby': fieldName.labelledBy }
}

function fieldNameOf(element: Element, id: string): FieldName | null {
  const given = element.getAttribute('aria-labelledby')
  if (given && given !== `${id}-label`) return { labelledBy: given }
  const ids = nativeLabels(element).flatMap(label => label.id || [])
  if (ids.length > 0) return { labelledBy: ids.join(' ') }
  const label = element.getAttribute('aria-label')
  return label ? { label } : null
}
