import { matchShortcut } from '#kit/behaviours/match-shortcut.ts'
import { setNativeValue } from '#kit/core/input/native-value.ts'
import { diffText } from './diff-text.ts'
import { isTextField, type TextField } from './text-control.ts'
import { createUndoHistory } from './undo-history.ts'
import { isApple } from '#kit/core/input/page.ts'

export type UndoStep = 'undo' | 'redo'

/** The step that the key event asks for. */
export function undoKey(event: KeyboardEvent): UndoStep | undefined {
  if (matchShortcut(event, 'mod+z')) return 'undo'
  return matchShortcut(event, isApple() ? 'mod+shift+z' : 'mod+shift+z mod+y') ? 'redo' : undefined
}

/** The step that the browser asks an editor for, as from a context menu. */
export const undoInput = ({ inputType }: InputEvent): UndoStep | undefined =>
  inputType === 'historyUndo' ? 'undo' : inputType === 'historyRedo' ? 'redo' : undefined

/**
 * Gives every text field steps of its own. The browser has one list for the whole page: it takes back what was typed last,
 * also where nobody looks, and garbles a text that the page has written since.
 */
export function watchUndo(document: Document): () => void {
  const controller = new AbortController()
  const { signal } = controller
  const fields = new WeakMap<TextField, FieldSteps>()
  const stepsOf = (target: EventTarget | null) => {
    // Others, such as number fields, don't tell where the caret is.
    if (!isTextField(target) || target.selectionStart === null) return undefined
    const steps = fields.get(target) ?? createFieldSteps(target)
    fields.set(target, steps)
    return steps
  }

  document.addEventListener('focusin', ({ target }) => void stepsOf(target), { signal })
  document.addEventListener(
    'beforeinput',
    event => {
      const step = undoInput(event)
      if (!step) return stepsOf(event.target)?.begin()
      const isMeant = event.target === document.activeElement
      const steps = isMeant ? stepsOf(event.target) : undefined
      if (isMeant && !steps) return // an editor of its own, or one that only the browser knows
      event.preventDefault()
      event.stopImmediatePropagation()
      steps?.travel(step)
    },
    { capture: true, signal },
  )
  // By then the page has made of it what it wants.
  document.addEventListener('input', event => stepsOf(event.target)?.note(event), { signal })
  document.addEventListener(
    'keydown',
    event => {
      const step = event.defaultPrevented || event.isComposing ? undefined : undoKey(event)
      const steps = step && stepsOf(event.target)
      if (!steps) return
      event.preventDefault()
      steps.travel(step)
    },
    { signal },
  )
  return () => controller.abort()
}

type FieldSteps = ReturnType<typeof createFieldSteps>

function createFieldSteps(field: TextField) {
  // A word is one step, however slowly it was typed.
  const history = createUndoHistory(field.value, { groupDelay: Infinity })
  let latest = field.value
  /** Where the last edit ended: what goes on there belongs to it. */
  let end: number | null = null
  let isComposed = false
  let isTravelling = false

  const record = (group?: string) => {
    if (field.value === latest) return
    latest = field.value
    history.record(latest, { group })
  }
  return {
    /** Before an edit. What the page has written by itself is a step too, such as an emoji that was picked. */
    begin() {
      record()
      if (field.selectionStart !== end) history.seal()
    },
    note(event: Event) {
      if (isTravelling) return
      const { data = null, inputType = '', isComposing = false } = event instanceof InputEvent ? event : {}
      const start = (field.selectionEnd ?? 0) - (data?.length ?? 0)
      // Every word is a step of its own.
      if (data?.trim() && /\s/.test(field.value.charAt(start - 1))) history.seal()
      if (isComposed && isComposing) {
        latest = field.value
        history.replace(latest)
      } else record(inputType === 'insertText' || inputType.startsWith('deleteContent') ? inputType : undefined)
      isComposed = isComposing
      end = field.selectionEnd
    },
    travel(step: UndoStep) {
      if (field.readOnly || field.disabled) return
      record()
      const text = history[step]()
      if (text === undefined) return
      const { range, inserted } = diffText(latest, text)
      isTravelling = true
      setNativeValue(field, text, { asUser: true })
      isTravelling = false
      latest = text
      const caret = range.start + inserted.length
      field.setSelectionRange(caret, caret)
    },
  }
}
