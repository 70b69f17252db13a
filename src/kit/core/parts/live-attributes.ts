import { subscribePart } from './bind-part.ts'
import { partAttrs, userOwnedAttributes } from './part-attributes.ts'
import { rewriteIdReferences } from './part-ids.ts'
import type { Lenient } from '../declaring/lenient.ts'
import { type Attributes, type AttrView, attrView, type Part, type PartProps } from './part.ts'
import { writeAttrs } from './write-attributes.ts'

/** Attributes kept current on the element without rendering the part. */
export type LiveAttributes<S extends object = object, Props = object, Api = unknown> = {
  read: Lenient<[state: S, view: AttrView<Props, Api>], Attributes>
  attach(part: Part, element: HTMLElement): () => void
}

/** Names among the part's attributes that are written straight onto the element. */
export type DirectAttributes = {
  readonly names: readonly string[]
  attach(part: Part, element: HTMLElement): () => void
}

export function liveAttrs<S extends object, Props extends PartProps, Api>(
  read: Lenient<[state: S, view: AttrView<Props, Api>], Attributes>,
): LiveAttributes<S, Props, Api> {
  const readPart: Lenient<[state: object, view: AttrView], Attributes> = read
  return {
    read,
    attach: (part, element) => {
      // One element may be several parts of a component.
      const owner = `live:${part.id}:${part.slot}`
      const write = () => {
        const attributes = readPart(part.store.get(), attrView(part))
        writeAttrs(element, rewriteIdReferences(part.owner, attributes), owner)
      }
      write()
      const stop = subscribePart(part, write)
      return () => {
        stop()
        writeAttrs(element, {}, owner)
      }
    },
  }
}

export const directAttrs = (names: readonly string[]): DirectAttributes => ({
  names,
  attach: (part, element) => {
    const write = () => writeDirectly(element, partAttrs(part), names)
    write()
    return subscribePart(part, write)
  },
})

const writtenDirectly = new WeakMap<Element, ReadonlyMap<string, string>>()

function writeDirectly(element: HTMLElement, attributes: Attributes, names: readonly string[]) {
  const previous = writtenDirectly.get(element)
  const written = new Map<string, string>()
  for (const name of new Set([...(previous?.keys() ?? []), ...names])) {
    const current = element.getAttribute(name)
    const value = attributes[name]
    // React has rendered the kit's first value already.
    const isOurs = current === null || current === value || current === previous?.get(name)
    if (value === null || value === undefined) {
      if (isOurs) element.removeAttribute(name)
    } else if (names.includes(name) && (isOurs || !userOwnedAttributes.has(name))) {
      if (current !== value) element.setAttribute(name, value)
      written.set(name, value)
    }
  }
  writtenDirectly.set(element, written)
}
