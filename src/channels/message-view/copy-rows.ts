/**
 * Rows stand at places of their own, which would go along to where somebody pastes them, out of sight. So the system
 * copies the same from rows that follow each other.
 */
export function copyRows({ currentTarget: list }: { readonly currentTarget: HTMLElement }) {
  const selection = getSelection()
  if (!selection?.rangeCount) return
  const copy = document.createElement('div')
  copy.append(selection.getRangeAt(0).cloneContents())
  const rows = copy.querySelectorAll('[data-row]')
  if (rows.length === 0) return // within one message
  for (const row of rows) for (const { name } of Array.from(row.attributes)) row.removeAttribute(name)
  copy.replaceChildren(...rows) // a triple click on the last message reaches beyond the list

  const { anchorNode, anchorOffset, focusNode, focusOffset } = selection
  copy.ariaHidden = 'true'
  copy.style.cssText = 'position: fixed; opacity: 0; pointer-events: none'
  list.append(copy)
  selection.selectAllChildren(copy)
  setTimeout(() => {
    copy.remove()
    if (anchorNode && focusNode) selection.setBaseAndExtent(anchorNode, anchorOffset, focusNode, focusOffset)
  })
}
