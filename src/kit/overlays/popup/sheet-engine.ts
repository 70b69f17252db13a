import type { Dismissal } from './dismissal.ts'
import type { PopupBinding } from './popup-controller-options.ts'
import type { PopupController } from './popup-controller.ts'

/** Shows popups as sheets, which come in from the edge of a small screen. */
export type SheetEngine = {
  readonly prepareVariables: () => void
  /** Takes the content in the controller's place; gives nothing for an element that lies in no other. */
  readonly presentSheet: (
    content: HTMLElement,
    popup: PopupController,
    options: PopupBinding & Partial<Dismissal['sheet']>,
  ) => (() => void) | undefined
}

/** Loads the engine once a popup may need it: most pages never do. */
export const sheets: { load: () => Promise<SheetEngine> } = { load: () => import('../sheet/present-sheet.ts') }
