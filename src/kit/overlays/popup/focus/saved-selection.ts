/** The text that is selected in an editable element; it follows edits. */
export type SavedSelection = { readonly range: Range; readonly isBackwards: boolean }

export function saveSelection(element: HTMLElement): SavedSelection | undefined {
  const selection = element.ownerDocument.getSelection()
  if (!element.isContentEditable || !selection?.anchorNode || !element.contains(selection.anchorNode)) return undefined
  const range = selection.getRangeAt(0).cloneRange()
  const startsAtAnchor = range.startContainer === selection.anchorNode && range.startOffset === selection.anchorOffset
  return { range, isBackwards: !startsAtAnchor }
}

export function restoreSelection(element: HTMLElement, { range, isBackwards }: SavedSelection) {
  const { startContainer, startOffset, endContainer, endOffset } = range
  const selection = element.ownerDocument.getSelection()
  if (!element.contains(startContainer)) return
  if (isBackwards) selection?.setBaseAndExtent(endContainer, endOffset, startContainer, startOffset)
  else selection?.setBaseAndExtent(startContainer, startOffset, endContainer, endOffset)
}
