import type { TextMirror } from '#kit/overlays/find-in-page/attach-findable.ts'
import type { FindableSlot } from '#kit/overlays/find-in-page/findable-list.ts'

/** The places in rendered rows that show their searchable texts. The mirror, once there is one, lends them its own. */
export function createTextSlots(pieces: (index: number) => readonly string[], mirror: () => TextMirror | undefined) {
  const slots = new Map<number, (FindableSlot | undefined)[]>()

  const write = (index: number) => {
    const texts = pieces(index)
    slots.get(index)?.forEach((slot, piece) => {
      const text = texts[piece] ?? ''
      if (slot && slot.el.textContent !== text) slot.el.textContent = text
    })
  }
  const remove = (index: number, piece: number, slot: FindableSlot) => {
    const row = slots.get(index)
    // Another element may have taken the place.
    if (row?.[piece] !== slot) return
    row[piece] = undefined
    if (!row.some(Boolean)) slots.delete(index)
    mirror()?.restore(index, piece, slot.el)
  }
  return {
    byIndex: slots as ReadonlyMap<number, readonly (FindableSlot | undefined)[]>,
    add: (index: number, element: HTMLElement, piece: number): (() => void) => {
      const slot = { el: element }
      const row = slots.get(index) ?? []
      row[piece] = slot
      slots.set(index, row)
      if (mirror()) mirror()?.adopt(index)
      else write(index)
      // React takes an element away and gives it back in the same turn.
      return () => queueMicrotask(() => remove(index, piece, slot))
    },
    writeAll: () => {
      for (const index of slots.keys()) write(index)
    },
    /** Takes the texts back from rows that aren't rendered any more. */
    keepOnly: (rendered: ReadonlySet<number>) => {
      for (const [index, row] of slots) {
        if (!rendered.has(index)) row.forEach((slot, piece) => slot && remove(index, piece, slot))
      }
    },
  }
}
