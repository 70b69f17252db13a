import type { PartOwner } from './part-owner.ts'
import { type AttrView, type Part, PartAttrView } from './part.ts'

/** The element of a keyed part, or of the slot's first part, that is in the document. */
export function elementOf(owner: PartOwner, slot: string, key?: string): HTMLElement | undefined {
  const parts = key === undefined ? owner.parts.inSlot(slot) : [owner.parts.get(slot, key)]
  return parts.find(part => part?.el?.isConnected)?.el
}

/**
 * The first part of another slot, preferably one in the document, while the instance sleeps. Once it is awake the api
 * knows better, and this gives nothing.
 */
export function partWhileAsleep(view: AttrView, slot: string): Part | undefined {
  if (!(view instanceof PartAttrView)) return undefined
  const { owner }: Part = view.part
  if (!owner.sleep) return undefined
  const parts = owner.parts.inSlot(slot)
  return parts.find(part => part.el?.isConnected) ?? parts[0]
}

/** The key of a part of the slot that is in the document and isn't the given one. */
export const otherPartKey = (part: Part, slot: string, key: string): string | undefined =>
  part.owner.parts.inSlot(slot).find(other => other.key !== key && other.el?.isConnected)?.key

export const partsAround = (part: Part): readonly Part[] => part.owner.parts.list()

/** Whether the page draws the part from the `error` in its state: nothing else shows what went wrong there. */
export const showsError = (parts: readonly Part[], slot: string, key = ''): boolean =>
  parts.some(part => part.slot === slot && part.key === key && part.page?.shown?.read.has('error'))
