import { HOLDS_TEXT, writtenField } from './steps.ts'

/** After so long a pause the person looks up, and sees that something is different. */
const THINKING_MS = 10_000

/** Refuses an agent's step that would lead the person away from the field, or send what is half written. */
export const WOULD_DISTURB =
  'This would disturb the person, who is writing there right now. Try again once they have finished.'

let kept: HTMLElement | undefined
let caret: Range | undefined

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

/** The kept field, if the person wrote in it last. What opens now leaves it the focus, and doesn't block it. */
export const keptField = (): HTMLElement | undefined => (kept === writtenField() ? kept : undefined)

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
  // The code that moved the focus may still need it there in this task.
  queueMicrotask(() => {
    if (!kept || target === kept || document.activeElement !== target) return
    kept.focus({ preventScroll: true })
    if (document.activeElement !== kept) return focusMain() // the field has gone, and its keys are for no other
    if (kept.isContentEditable && caret && kept.contains(caret.startContainer)) {
      getSelection()?.removeAllRanges()
      getSelection()?.addRange(caret)
    }
  })
}

/** Moves the focus to where further keys write and press nothing. */
function focusMain() {
  const page = document.querySelector('main')
  if (!page) return
  page.tabIndex = -1
  page.focus({ preventScroll: true })
  page.addEventListener('blur', () => page.removeAttribute('tabindex'), { once: true })
}
