import { isRecord } from '#core/json-schema.ts'
import { z } from '#core/zod.ts'
import { isPartName, type PartName, partsCatalogId } from './catalog/parts-catalog.ts'

/** One component of a surface. What belongs to its part is read with care: nobody has checked it. */
export type SurfaceComponent = {
  readonly id: string
  readonly component: PartName
  readonly [property: string]: unknown
}

const surfaceId = z.string()
const catalogId = z.literal(partsCatalogId).optional()
const jsonObject = z.custom<Readonly<Record<string, unknown>>>(isRecord)
const components = z
  .array(z.looseObject({ id: z.string(), component: z.custom<PartName>(isPartName), '@catalogId': catalogId }))
  .min(1)

const version = z.literal('1.0')
const a2uiMessage = z.union([
  z.strictObject({
    version,
    createSurface: z.strictObject({
      surfaceId,
      catalogId,
      components: components.optional(),
      dataModel: jsonObject.optional(),
      sendDataModel: z.boolean().optional(),
      metadata: z.strictObject({ extensions: jsonObject.optional() }).optional(),
    }),
  }),
  z.strictObject({ version, updateComponents: z.strictObject({ surfaceId, components }) }),
  z.strictObject({
    version,
    updateDataModel: z.strictObject({
      surfaceId,
      path: z
        .string()
        .regex(/^(\/([^~]|~[01])*)?$/)
        .optional(),
      value: z.unknown(),
    }),
  }),
  z.strictObject({ version, deleteSurface: z.strictObject({ surfaceId }) }),
])

/** How a surface is made and changed. */
export type A2uiMessage = z.infer<typeof a2uiMessage>

export const validateA2uiMessage = (value: unknown): A2uiMessage | null =>
  a2uiMessage.safeParse(value).success ? (value as A2uiMessage) : null
