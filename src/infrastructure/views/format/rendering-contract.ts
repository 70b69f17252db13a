import { z } from '#core/zod.ts'
import { fingerprint } from '#modules/infrastructure/fields.ts'
import { hexOf } from '#src/lib/hex.ts'
import { canonicalCatalogJson, viewCatalog, viewCatalogSubsetJson } from './view-catalog.ts'
import { checkedViewSchema, type ViewDefinition } from './view-definition.ts'

const PROTOCOL = '1.0'

/** By which catalog a view was saved. */
const renderingContract = z.object({
  protocol: z.string(),
  catalogId: z.string(),
  catalog: fingerprint.describe('Of the whole catalog'),
  rendering: fingerprint.optional().describe('Of the parts that the view uses'),
})

const OTHER_CATALOG =
  'This view uses a different component catalog. Update the app, or review and save the view with the current catalog.'

/** Why a saved view can't be drawn as it was meant; nothing when it can. */
export async function checkRenderingContract(contract: unknown, view: ViewDefinition): Promise<string | undefined> {
  const { data } = renderingContract.safeParse(contract)
  if (!data) return 'This saved view has an invalid rendering contract. Review its source before saving it again.'
  if (data.protocol !== PROTOCOL) {
    return 'This view uses a different interface protocol. Update the app before opening it.'
  }
  if (data.catalogId !== viewCatalog.catalogId) return OTHER_CATALOG
  if (data.rendering === undefined) return (await catalogFingerprint()) === data.catalog ? undefined : OTHER_CATALOG
  const isCurrent =
    checkedViewSchema.safeParse(view).success && (await digest(viewCatalogSubsetJson(view))) === data.rendering
  return isCurrent ? undefined : OTHER_CATALOG
}

let wholeCatalog: Promise<string> | undefined
const catalogFingerprint = () => (wholeCatalog ??= digest(canonicalCatalogJson()))

async function digest(text: string): Promise<string> {
  return hexOf(new Uint8Array(await crypto.subtle.digest('SHA-256', new TextEncoder().encode(text))))
}
