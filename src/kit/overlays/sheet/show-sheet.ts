import type { Layer } from '#kit/behaviours/layer.ts'
import type { Dismissal } from '../popup/dismissal.ts'
import type { PopupBinding } from '../popup/popup-controller-options.ts'
import type { PopupController } from '../popup/popup-controller.ts'
import { createSheet, type Sheet } from './create-sheet.ts'
import type { SnapValue } from './snap-points.ts'

/** The sheets that open popups are shown as. */
const sheets = new WeakMap<Layer, Sheet>()

export type SheetPopupOptions = PopupBinding & Partial<Dismissal['sheet']>
export type ShownSheet = { readonly sheet: Sheet; readonly hide: () => void }

/** Shows an open popup as a sheet, until it is hidden. */
export function showSheet(
  content: HTMLElement,
  host: HTMLElement,
  popup: PopupController,
  { snapPoints = ['content'], backdrop, dismissible, onDismissAttempt, onSheet }: SheetPopupOptions,
  layer: Layer,
): ShownSheet {
  let remembered: SnapValue | null = null
  const outer = sheetAround(layer)
  const hostBackdrop = !backdrop?.()
  const sheet = createSheet(content, {
    host,
    hostBackdrop,
    snapPoints: () => snapPoints,
    snapPoint: () => remembered,
    parent: () => outer,
    ...(backdrop && { backdrop }),
    ...(dismissible && { dismissible }),
    ...(onDismissAttempt && { onDismissAttempt }),
    onSnap: value => {
      remembered = value
    },
    onDismiss: event => {
      // The page may refuse, or fail.
      requestAnimationFrame(() => {
        const value = remembered ?? sheet.snapPoints()[0]?.value
        if (layer.active && value !== undefined) sheet.snapTo(value, 'imperative')
      })
      popup.requestClose('swipe', event)
    },
  })
  const onFocusIn = ({ target }: FocusEvent) => {
    const isField = target instanceof HTMLInputElement || target instanceof HTMLTextAreaElement
    const points = sheet.snapPoints()
    const largest = points.at(-1)
    if (isField && largest && points.length > 1) sheet.snapTo(largest.value, 'imperative')
  }

  sheets.set(layer, sheet)
  onSheet?.(sheet)
  content.addEventListener('focusin', onFocusIn)
  const color = hostBackdrop ? getComputedStyle(content).getPropertyValue('--sheet-backdrop') : 'transparent'
  if (color) host.style.setProperty('--sheet-backdrop', color)
  if (layer.active) sheet.open(popup.opener !== 'initial')
  return {
    sheet,
    hide: () => {
      content.removeEventListener('focusin', onFocusIn)
      sheets.delete(layer)
      sheet.destroy()
      onSheet?.(undefined)
      host.style.removeProperty('--sheet-backdrop')
    },
  }
}

/** The sheet from which the layer was opened, however far inside. */
function sheetAround(layer: Layer): Sheet | undefined {
  for (let outer = layer.parent; outer; outer = outer.parent) {
    const sheet = sheets.get(outer)
    if (sheet) return sheet
  }
  return undefined
}
