import { isRecord } from '#core/json-schema.ts'
import { boundPath } from '../../format/component-bindings.ts'
import type { ViewDefinition } from '../../format/view-definition.ts'
import type { Readings } from './refresh-state.ts'

/** The sources whose columns are no longer those that a table of the view names. Their cells would stand under wrong ones. */
export const changedTableSources = ({ components, sources }: ViewDefinition, readings: Readings): readonly string[] =>
  sources
    .filter(({ id }) => {
      const current = readings[id]?.value?.table?.columns
      return (
        current !== undefined &&
        components.some(
          ({ component, columns, rows }) =>
            component === 'Table' &&
            Array.isArray(columns) &&
            boundPath(rows) === `/sources/${id}/table/rows` &&
            !isSame(columns.map(labelOf), current),
        )
      )
    })
    .map(({ id }) => id)

const labelOf = (column: unknown) => (isRecord(column) ? column.label : undefined)

const isSame = (labels: readonly unknown[], columns: readonly string[]) =>
  labels.length === columns.length && labels.every((label, position) => label === columns[position])
