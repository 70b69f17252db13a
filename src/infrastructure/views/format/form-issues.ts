import { boundField, boundPath } from './component-bindings.ts'
import type { ViewDefinition } from './view-definition.ts'
import { MAX_FORM_FIELDS } from './view-fields.ts'

/** Private fields start empty: what they hold must never be saved with a view. */
export const privateDefaultIssues = ({ components, form = {} }: ViewDefinition): readonly string[] =>
  components
    .filter(({ component, sensitive, secret }) => component === 'Input' && (sensitive === true || secret === true))
    .map(({ value }) => {
      const field = boundField(value)
      if (field !== undefined) return form[field]
      return boundPath(value) === undefined ? value : undefined
    })
    .filter(initial => initial !== undefined && initial !== '' && initial !== null)
    .map(() => 'Private text fields need blank defaults. Query/result contents cannot be saved in a view.')

/** Whether the fields that a reading fills stand apart from those that the view itself fills. */
export function formIssues({ sources, form = {}, formSource }: ViewDefinition): readonly string[] {
  if (!formSource) return []
  const { sourceId, lookup, fields } = formSource
  const source = sources.find(({ id }) => id === sourceId)
  const mapped = Object.keys(fields)
  const isSeparate =
    !lookup || (form[lookup.field] === '' && !mapped.includes(lookup.field) && source?.load === 'on-demand')
  const messages = [
    !source && 'The form needs an existing source.',
    !isSeparate && 'A lookup needs a separate blank text field and an on-demand form source.',
    mapped.some(field => Object.hasOwn(form, field)) && 'Live form fields cannot also have saved defaults.',
    Object.keys(form).length + mapped.length > MAX_FORM_FIELDS && 'Keep the form to 100 fields.',
  ]
  return messages.filter(message => typeof message === 'string')
}
