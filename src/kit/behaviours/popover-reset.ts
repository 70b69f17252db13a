import { injectHiddenPartStyle, injectStyles } from '#kit/core/parts/inject-styles.ts'
import { afterFirstPaint } from '#kit/core/state/later.ts'
import { pageSingleton } from '#kit/core/input/page-singleton.ts'

const RESET =
  'inset: auto; width: auto; height: auto; max-width: none; max-height: none; margin: 0; padding: 0; border: 0; ' +
  'overflow: visible; color: inherit; background: none'

const selectorsOf = pageSingleton('ui-sdk.popover-reset@2', () => new WeakMap<Document, Set<string>>())

/** Takes the browser's own popover styles off kit parts; each is given by a selector of its `data-slot`. */
export function resetPopoverStyles(document: Document, selectors: readonly string[]) {
  const known = selectorsOf.get(document) ?? new Set()
  selectorsOf.set(document, known)
  const { size } = known
  for (const selector of selectors) known.add(selector)
  if (known.size > size) injectStyles(document, 'ui-sdk-popover-reset', styleText([...known]))
}

const prepared = new Set<string>()

/** The same for the page's document, before the first popup needs it. */
export function preparePopoverReset(selectors: readonly string[]) {
  const list = selectors.join()
  if (prepared.has(list)) return
  prepared.add(list)
  afterFirstPaint(() => {
    resetPopoverStyles(document, selectors)
    injectHiddenPartStyle(document)
  })
}

function styleText(selectors: readonly string[]): string {
  const backdrops = selectors.filter(selector => selector.endsWith('-backdrop"]'))
  const rules = [`:where(${asPopovers(selectors)}) { ${RESET} }`]
  if (backdrops.length > 0) rules.push(`:where(${asPopovers(backdrops)}) { inset: 0 }`)
  return `@layer ui-sdk { ${rules.join(' ')} }`
}

const asPopovers = (selectors: readonly string[]) => selectors.map(selector => `${selector}[popover]`).join(', ')
