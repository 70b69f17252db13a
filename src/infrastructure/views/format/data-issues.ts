import { isRecord } from '#core/json-schema.ts'
import { allPathsIn, boundPath } from './component-bindings.ts'
import type { ViewComponent } from './view-components.ts'
import type { ViewDefinition } from './view-definition.ts'

export type ComponentIssue = { readonly componentId: string; readonly message: string }

/** Bindings that read nothing. A saved view says so on the component, and still shows the others. */
export const viewComponentIssues = (view: ViewDefinition): readonly ComponentIssue[] =>
  view.components.flatMap(component =>
    [...fieldIssues(component, view), ...tableIssues(component, view), ...chartIssues(component, view)].map(
      message => ({ componentId: component.id, message }),
    ),
  )

function fieldIssues(component: ViewComponent, { form = {}, formSource }: ViewDefinition): readonly string[] {
  const fields = allPathsIn(component).flatMap(path => /^\/form\/([^/]+)/.exec(path)?.[1] ?? [])
  return [...new Set(fields)]
    .filter(field => !Object.hasOwn(form, field) && !Object.hasOwn(formSource?.fields ?? {}, field))
    .map(field => `Form field ${field} needs an initial value in form or a live mapping in formSource.`)
}

function tableIssues({ component, columns, rows }: ViewComponent, view: ViewDefinition): readonly string[] {
  const projected = component === 'Table' ? projectedFields(rows, view) : undefined
  if (!projected) return []
  const keys = Array.isArray(columns) ? columns.map(column => (isRecord(column) ? column.key : undefined)) : [undefined]
  return keys.every(key => projected.has(key))
    ? []
    : [
        'A table of projected records needs a key on each column matching a declared projection field. Use {label: "Author", key: "author"}, for example.',
      ]
}

function chartIssues({ component, data, x, series }: ViewComponent, view: ViewDefinition): readonly string[] {
  if (component !== 'Chart') return []
  if (/^\/sources\/[^/]+\/table\//.test(boundPath(data) ?? '')) {
    return [
      'This chart needs named records, not table cell arrays. Add a source projection and bind its data to /sources/<id>/projections/<projectionId>. For category counts, use groupCount and label the loaded-page scope.',
    ]
  }
  const projected = projectedFields(data, view)
  const keys = Array.isArray(series) ? series.map(line => (isRecord(line) ? line.key : undefined)) : []
  return !projected || [x, ...keys].every(key => projected.has(key))
    ? []
    : ['This chart names a missing projection or field. Match its x and series keys to the declared projection fields.']
}

/** The fields of the records that a value is bound to, when these are a projection. */
function projectedFields(value: unknown, { sources }: ViewDefinition): ReadonlySet<unknown> | undefined {
  const [, sourceId, projectionId] = /^\/sources\/([^/]+)\/projections\/([^/]+)$/.exec(boundPath(value) ?? '') ?? []
  if (projectionId === undefined) return undefined
  const source = sources.find(({ id }) => id === sourceId)
  const projection = source?.projections?.find(({ id }) => id === projectionId)
  const counted = projection?.groupCount ? [projection.groupCount.as] : []
  return new Set([...Object.keys(projection?.fields ?? {}), ...counted])
}
