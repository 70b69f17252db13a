import { resetPopoverStyles } from '#kit/behaviours/popover-reset.ts'
import { injectStyles } from '#kit/core/parts/inject-styles.ts'

const REGION = '[data-slot="toast-region"]'
const rules: readonly (readonly [selector: string, style: string])[] = [
  [REGION, 'position: fixed; z-index: 2147483000; display: flex; flex-direction: column; max-width: 100vw'],
  [`${REGION}[data-side="bottom"]`, 'bottom: calc(var(--keyboard-inset, 0px) + env(safe-area-inset-bottom, 0px))'],
  [`${REGION}[data-side="top"]`, 'top: env(safe-area-inset-top, 0px)'],
  [`${REGION}[data-align="start"]`, 'inset-inline-start: env(safe-area-inset-left, 0px)'],
  [`${REGION}[data-align="end"]`, 'inset-inline-end: env(safe-area-inset-right, 0px)'],
  [`${REGION}[data-align="center"]`, 'left: 50%; translate: -50%'],
  ['[data-slot="toast-list"]', 'margin: 0; padding: 0; list-style: none'],
]

/** Puts the region at its edge of the window; every style of the page wins. */
export function injectToastStyles(document: Document) {
  // The reset comes first, or it would take the place away again.
  resetPopoverStyles(document, [REGION])
  const css = rules.map(([selector, style]) => `:where(${selector}) { ${style} }`).join(' ')
  injectStyles(document, 'ui-sdk-toast-defaults', `@layer ui-sdk { ${css} }`)
}
