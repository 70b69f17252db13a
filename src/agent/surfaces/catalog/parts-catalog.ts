import type { JsonSchema } from '#core/json-schema.ts'
import { dataSchemas } from './data-schemas.ts'
import { fieldSchemas } from './field-schemas.ts'
import { layoutSchemas } from './layout-schemas.ts'
import { partSchema } from './part-schema.ts'

const parts = { ...layoutSchemas, ...fieldSchemas, ...dataSchemas }
export type PartName = keyof typeof parts

/** Names the catalog in messages. Nobody fetches it. */
export const partsCatalogId = 'https://harborloom.example/catalogs/parts/v1/catalog.json'

/**
 * The parts from which agents compose surfaces: a JSON Schema for each, without the id that every component has. Saved
 * views keep a digest of this text, so that each changed word makes people review theirs.
 */
export const partsCatalog = Object.fromEntries(
  Object.entries(parts).map(([name, part]) => [name, partSchema(name, part)]),
) as Readonly<Record<PartName, JsonSchema>>

export const isPartName = (name: unknown): name is PartName =>
  typeof name === 'string' && Object.hasOwn(partsCatalog, name)
