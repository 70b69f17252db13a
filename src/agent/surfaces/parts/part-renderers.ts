import type { PartName } from '../catalog/parts-catalog.ts'
import type { PartRenderer, SurfaceContext } from '../surface-context.ts'
import { actionParts } from './action-parts.tsx'
import { chartParts } from './chart-parts.tsx'
import { codeParts } from './code-parts.tsx'
import { fieldParts } from './field-parts.tsx'
import { layoutParts } from './layout-parts.tsx'
import { listParts } from './list-parts.tsx'

/** How each part of the catalog is drawn. */
export const partRenderers = (surface: SurfaceContext): Readonly<Record<PartName, PartRenderer>> => ({
  ...layoutParts(surface),
  ...actionParts(surface),
  ...fieldParts(surface),
  ...chartParts(surface),
  ...listParts(surface),
  ...codeParts(surface),
})
