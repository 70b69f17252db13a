import type { MeasuredAnchor } from '#kit/overlays/placement/anchor-box.ts'
import type { CaretRect, EditorAdapter } from '../editor-adapter.ts'

/** A place in an editor's text that popups are placed at; where it can't be measured any more, its last one counts. */
export function caretAnchor(editor: () => EditorAdapter | undefined, offset: () => number | undefined): MeasuredAnchor {
  let last: CaretRect | undefined
  return {
    getBoundingClientRect: () => {
      const at = offset()
      last = (at === undefined ? undefined : editor()?.rectAt(at)) ?? last
      return last ?? editor()?.element?.getBoundingClientRect() ?? { x: 0, y: 0, width: 0, height: 0 }
    },
  }
}
