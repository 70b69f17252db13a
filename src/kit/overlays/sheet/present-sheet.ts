import { injectStyles } from '#kit/core/parts/inject-styles.ts'
import type { PopupController } from '../popup/popup-controller.ts'
import { drillInSheet } from './drill-in.ts'
import { type SheetPopupOptions, type ShownSheet, showSheet } from './show-sheet.ts'

export { prepareVariables } from './sheet-variables.ts'

/** Shows the content of a popup as a sheet in the element around it; gives nothing without such an element. */
export function presentSheet(
  content: HTMLElement,
  popup: PopupController,
  options: SheetPopupOptions,
): (() => void) | undefined {
  const { position: _, drillIn, ...binding } = options
  if (drillIn) return drillInSheet(content, popup, binding, drillIn)
  const host = content.parentElement
  if (!host) return undefined
  const { slot } = host.dataset
  if (slot) injectStyles(host.ownerDocument, `ui-sdk-sheet-${slot}`, backdropStyle(slot))
  let shown: ShownSheet | undefined
  return popup.bind(content, {
    ...binding,
    host: () => host,
    onShow: layer => {
      const end = binding.onShow?.(layer)
      const current = showSheet(content, host, popup, binding, layer)
      shown = current
      return () => {
        current.hide()
        end?.()
      }
    },
    onClose: () => {
      binding.onClose?.()
      shown?.sheet.close()
    },
  })
}

const backdropStyle = (slot: string) =>
  `@layer ui-sdk { :where([data-slot="${slot}"])::backdrop ` +
  `{ background: var(--sheet-backdrop, rgb(0 0 0 / 0.2)); pointer-events: auto } }`
