import { nativeLabels } from '#kit/core/input/native-labels.ts'
import type { Attributes } from '#kit/core/parts/part.ts'

/** Names a list as the editor is named that it belongs to. */
export function editorNameAttrs(editor: HTMLElement | undefined, id: string): Attributes {
  if (!editor) return {}
  const labels = nativeLabels(editor).map((label, index) => (label.id ||= `${id}-label-${index}`))
  const labelledBy = editor.getAttribute('aria-labelledby') ?? labels.join(' ')
  return labelledBy ? { 'aria-labelledby': labelledBy } : { 'aria-label': editor.getAttribute('aria-label') }
}
