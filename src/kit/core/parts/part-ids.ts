import { createFlushQueue } from '../state/flush-queue.ts'
import type { PartOwner } from './part-owner.ts'
import type { Attributes, Part } from './part.ts'
import { queueTouch } from '../state/store.ts'

/** Attributes whose value is a list of ids. */
export const idReferenceAttributes: ReadonlySet<string> = new Set([
  'aria-activedescendant',
  'aria-controls',
  'aria-describedby',
  'aria-details',
  'aria-errormessage',
  'aria-flowto',
  'aria-labelledby',
  'aria-owns',
  'for',
  'headers',
])

/** Where the page gave a part an id of its own, references name that one. */
export function rewriteIdReferences(owner: PartOwner, attributes: Attributes): Attributes {
  if (!owner.renamed?.size) return attributes
  const aliases = aliasesOf(owner, owner.renamed)
  const rewritten = { ...attributes }
  for (const name of idReferenceAttributes) {
    const ids = attributes[name]
    if (ids) rewritten[name] = ids.replace(/\S+/g, id => aliases.get(id) ?? id)
  }
  return rewritten
}

function aliasesOf(owner: PartOwner, renamed: ReadonlySet<Part>) {
  const version = owner.store.renders
  if (owner.aliases?.version !== version) {
    owner.aliases = { version, ids: new Map([...renamed].map(part => [part.madeId, part.ownId])) }
  }
  return owner.aliases.ids
}

/** Notes the id that the page gives the part's element in place of the kit's. */
export function noteOwnId(part: Part, id: string | undefined) {
  const ownId = part.madeId && id !== part.madeId ? id : undefined
  if (ownId === part.ownId) return
  part.ownId = ownId
  const renamed = (part.owner.renamed ??= new Set())
  if (ownId) renamed.add(part)
  else renamed.delete(part)
  queueTouch(part.store)
}

/** Reads the element's id once the turn is over. */
export const queueIdReading = createFlushQueue<Part>(part => noteOwnId(part, part.el?.id || undefined))

/** Follows changes of the element's id. */
export function watchPartId(part: Part, element: HTMLElement): () => void {
  if (typeof MutationObserver === 'undefined') return () => {}
  if (part.madeId && element.id !== (part.ownId ?? part.madeId)) queueIdReading(part)
  const parts = watched.get(element) ?? new Set()
  watched.set(element, parts.add(part))
  observer ??= new MutationObserver(records => {
    for (const { target } of records) watched.get(target)?.forEach(queueIdReading)
  })
  observer.observe(element, { attributeFilter: ['id'] })
  return () => void parts.delete(part)
}

const watched = new WeakMap<Node, Set<Part>>()
let observer: MutationObserver | undefined
