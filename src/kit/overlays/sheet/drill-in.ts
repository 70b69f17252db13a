import { setStyleProperty } from '#kit/core/parts/style-property.ts'
import type { PopupBinding } from '../popup/popup-controller-options.ts'
import type { PopupController } from '../popup/popup-controller.ts'

/** Shows a submenu in the place of the menu that it opens from, inside the same sheet. */
export function drillInSheet(
  content: HTMLElement,
  popup: PopupController,
  binding: PopupBinding,
  drillIn: NonNullable<PopupBinding['drillIn']>,
): () => void {
  let goBack = () => {}
  let showContent = () => {}
  const unbind = popup.bind(content, {
    ...binding,
    inline: true,
    onShow: layer => {
      showContent()
      const { popup: outer, trigger } = drillIn()
      if (outer) goBack = hideSiblingsExcept(outer, [content, trigger])
      return binding.onShow?.(layer)
    },
    onClose: () => {
      binding.onClose?.()
      goBack()
      showContent = setStyleProperty(content, 'display', 'none')
    },
  })
  return () => {
    unbind()
    goBack()
    showContent()
  }
}

/** Leaves only the kept elements, and what they lie in, of all that the outer element holds. */
function hideSiblingsExcept(outer: Element, kept: readonly (Element | undefined)[]): () => void {
  const restores: (() => void)[] = []
  const visit = (element: Element) => {
    for (const child of element.children) {
      if (kept.includes(child) || !(child instanceof HTMLElement)) continue
      if (kept.some(inner => inner && child.contains(inner))) visit(child)
      else restores.push(setStyleProperty(child, 'display', 'none'))
    }
  }
  visit(outer)
  return () => restores.splice(0).forEach(restore => restore())
}
