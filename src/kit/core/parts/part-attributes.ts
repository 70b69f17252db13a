import { rewriteIdReferences } from './part-ids.ts'
import { type Attributes, attrView, type Part, type PartProps } from './part.ts'

/** Attributes for which a value that the page gives itself wins over the kit's. */
export const userOwnedAttributes: ReadonlySet<string> = new Set([
  'aria-label',
  'aria-labelledby',
  'aria-description',
  'title',
  'autocomplete',
  'autocapitalize',
  'autocorrect',
  'spellcheck',
  'inputmode',
  'enterkeyhint',
])

const NO_STATE = Object.freeze({})

/** The attributes of a part's element. */
export function partAttrs(part: Part, props: PartProps = part.props, state: object = part.store.get()): Attributes {
  const { declared } = part
  const { spec } = declared
  const view = attrView(part, props)
  const attributes: Record<string, string | null | undefined> = { ...spec.attrs?.(state, view) }
  attributes['data-slot'] ??= declared.name
  if (spec.role !== undefined) attributes.role = typeof spec.role === 'function' ? spec.role(state, view) : spec.role
  if ('hidden' in attributes) declared.hides = true
  if ('id' in attributes) {
    declared.makesIds = true
    const isOwn = 'id' in props && props.id === attributes.id
    part.madeId = isOwn ? undefined : (attributes.id ?? undefined)
  }
  return rewriteIdReferences(part.owner, attributes)
}

/** The part state that the page's render functions get. */
export const partState = (part: Part, props: PartProps = part.props, state: object = part.store.get()): object =>
  part.declared.spec.state?.(state, attrView(part, props)) ?? NO_STATE

export const partPresent = (part: Part, props: PartProps = part.props, state: object = part.store.get()): boolean =>
  part.declared.spec.present?.(state, attrView(part, props)) ?? true
