import { toJsonSchema } from '#core/json-schema.ts'
import { partsCatalog, partsCatalogId } from '#src/agent/surfaces/catalog/parts-catalog.ts'
import { composingGuide } from './composing-guide.ts'
import { viewCommonTypes } from './view-common-types.ts'
import { type ViewDefinition, viewStructure } from './view-definition.ts'

/** What agents read before they compose a view. */
export const viewCatalog = {
  schemaVersion: 1,
  catalogId: partsCatalogId,
  components: partsCatalog,
  common: viewCommonTypes,
  definition: toJsonSchema(viewStructure, 'input'),
  instructions: composingGuide,
} as const

/**
 * The text of the whole catalog, of which saved views may hold a digest. The order of all keys is a part of it, and the
 * guide is not.
 */
export const canonicalCatalogJson = () => {
  const { schemaVersion, components, common, definition } = viewCatalog
  return JSON.stringify([schemaVersion, components, common, definition])
}

/** The text of what a view uses of the catalog, so that changes to other parts leave the view as it is. */
export function viewCatalogSubsetJson({ schemaVersion, components }: ViewDefinition): string {
  const names = [...new Set(components.map(({ component }) => component))].toSorted(byCodeUnits)
  return JSON.stringify([schemaVersion, viewCatalog.common, names.map(name => [name, viewCatalog.components[name]])])
}

const byCodeUnits = (first: string, second: string) => (first < second ? -1 : 1)
