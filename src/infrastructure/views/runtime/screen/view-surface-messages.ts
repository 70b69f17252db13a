import { partsCatalogId } from '#src/agent/surfaces/catalog/parts-catalog.ts'
import type { ViewDefinition } from '../../format/view-definition.ts'
import type { FormState } from '../form/view-form.ts'
import { changedTableSources } from '../readings/changed-tables.ts'
import type { Readings } from '../readings/refresh-state.ts'
import { surfaceComponents } from './surface-components.ts'

/** Gives the function that turns a view and its data into a surface. */
export function viewSurfaceMessages(view: ViewDefinition) {
  const ready = surfaceComponents(view, true)
  const waiting = surfaceComponents(view, false)
  const version = '1.0'
  const surfaceId = view.id
  return (readings: Readings, form: FormState, isPreview: boolean) => [
    { version, createSurface: { surfaceId, catalogId: partsCatalogId } },
    { version, updateComponents: { surfaceId, components: form.ready || isPreview ? ready : waiting } },
    {
      version,
      updateDataModel: {
        surfaceId,
        path: '/',
        value: { form: form.values, sources: sourceData(readings, changedTableSources(view, readings)) },
      },
    },
  ]
}

const sourceData = (readings: Readings, changedTables: readonly string[]) =>
  Object.fromEntries(
    Object.entries(readings).flatMap(([id, { value, input }]) => {
      if (!value) return []
      const table = changedTables.includes(id) && value.table ? { table: { ...value.table, rows: [] } } : {}
      return [[id, { ...value, ...table, ...(input && { input }) }]]
    }),
  )
