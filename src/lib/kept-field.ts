import { HOLDS_TEXT, writtenField } from './steps.ts'

/** Who thinks for so long about the next word may look up and see that something is different. */
const THINKING_MS = 10_000

let kept: HTMLElement | undefined
let caret: Range | undefined
let hasStayed = false

/** The field in which somebody writes right now. Agents leave it alone. */
export function fieldInUse(): Element | undefined {
  const field = writtenField(THINKING_MS)
  return field?.isConnected ? field : undefined
}

/** The field in which somebody was writing keeps the focus, whatever opens or closes, until they leave it themselves. */
export function keepField(): void {
  const field = writtenField()
  if (!(field instanceof HTMLElement) || field.hasAttribute(HOLDS_TEXT)) return
  kept = field
  document.addEventListener('focusout', noteCaret)
  document.addEventListener('focusin', bringBack)
  document.addEventListener('keyup', letGoOnceLeft)
}

/** What opens now leaves it the focus, and lets somebody go on there. */
export const keptField = (): HTMLElement | undefined => (kept === writtenField() ? kept : undefined)

/** Whether somebody writes in such a field who would lose it beside an agent: by its very step, or by what came of that. */
export function staysHere(isStep: boolean, fields = '*'): boolean {
  const field = keptField()
  const stays = field !== undefined && field === fieldInUse() && field.matches(fields)
  hasStayed ||= stays && isStep
  return stays
}

/** Whether an agent's step has led nowhere since the last call. */
export function wasHeldBack(): boolean {
  const was = hasStayed
  hasStayed = false
  return was
}

function letGoOnceLeft() {
  if (keptField()) return
  kept = undefined
  document.removeEventListener('focusout', noteCaret)
  document.removeEventListener('focusin', bringBack)
  document.removeEventListener('keyup', letGoOnceLeft)
}

function noteCaret({ target }: FocusEvent) {
  const selection = getSelection()
  if (target === kept && selection?.rangeCount) caret = selection.getRangeAt(0).cloneRange()
}

function bringBack({ target }: FocusEvent) {
  letGoOnceLeft()
  // Whoever has moved it may still need it for what they do in this task.
  queueMicrotask(() => {
    if (!kept || target === kept || document.activeElement !== target) return
    kept.focus({ preventScroll: true })
    if (document.activeElement !== kept) return rest() // the field has gone, and its keys are for no other
    if (kept.isContentEditable && caret && kept.contains(caret.startContainer)) {
      getSelection()?.removeAllRanges()
      getSelection()?.addRange(caret)
    }
  })
}

/** Nobody writes or presses anything on the whole of a page. */
function rest() {
  const page = document.querySelector('main')
  if (!page) return
  page.tabIndex = -1
  page.focus({ preventScroll: true })
  page.addEventListener('blur', () => page.removeAttribute('tabindex'), { once: true })
}
