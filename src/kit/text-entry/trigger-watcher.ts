import { createListeners } from '#src/lib/listeners.ts'
import { deepActiveElement } from '#kit/core/input/page.ts'
import { diffText } from './diff-text.ts'
import type { EditorAdapter, EditorEvent } from './editor-adapter.ts'
import { createCaretRect } from './field-caret-rect.ts'
import { replaceFieldText } from './replace-field-text.ts'
import type { TextField } from './text-control.ts'
import type { TokenContent } from './token-input/token-value.ts'

/** Lets a suggestion menu work in a native text field. */
export function createTriggerWatcher(field: TextField): EditorAdapter {
  const { add, tell: send, count } = createListeners<[EditorEvent]>()
  /** The text before the current edit. */
  let known = field.value
  let selected = ''
  let isComposing = false
  /** The edit is the watcher's own. */
  let isWriting = false
  let stop: (() => void) | undefined

  const isFocused = () => deepActiveElement(field.ownerDocument) === field
  const noteValue = () => {
    known = field.value
  }
  const takeChange = () => {
    const change = diffText(known, field.value)
    noteValue()
    return change
  }
  const checkSelection = () => {
    const key = `${field.selectionStart}:${field.selectionEnd}`
    if (key === selected) return
    selected = key
    send({ type: 'selection' })
  }
  const handleInput = (event: Event, user: boolean) => {
    if (!(event instanceof InputEvent && event.isComposing)) isComposing = false
    if (isComposing) return
    send({ type: 'input', ...takeChange(), user })
    checkSelection()
  }

  const listen = () => {
    const controller = new AbortController()
    const { signal } = controller
    const on = (type: string, listener: (event: Event) => void) => field.addEventListener(type, listener, { signal })
    on('beforeinput', () => isComposing || noteValue())
    on('input', event => {
      const user = !isWriting && event.isTrusted
      afterPageHandlers(field, event, signal, () => handleInput(event, user))
    })
    on('compositionstart', () => {
      isComposing = true
      noteValue()
      send({ type: 'compositionstart' })
    })
    on('compositionend', () => {
      isComposing = false
      const change = takeChange()
      send({ type: 'compositionend' })
      const { start, end } = change.range
      if (start !== end || change.inserted) send({ type: 'input', ...change, user: true })
    })
    on('blur', () => {
      isComposing = false
      selected = ''
      send({ type: 'selection' })
    })
    for (const type of ['selectionchange', 'keyup', 'pointerup', 'focus']) on(type, checkSelection)
    return () => controller.abort()
  }

  return {
    element: field,
    textBefore: count => {
      if (!isFocused()) return undefined
      const end = field.selectionEnd ?? 0
      const offset = Math.max(0, end - count)
      return { text: field.value.slice(offset, end), offset }
    },
    selection: () => {
      const { selectionStart: start, selectionEnd: end } = field
      return isFocused() && start !== null ? { start, end: end ?? start } : undefined
    },
    rectAt: createCaretRect(field),
    replace: (range, content) => {
      const before = field.value
      const text = textOf(content)
      isWriting = true
      try {
        replaceFieldText(field, range, text)
      } finally {
        isWriting = false
      }
      noteValue()
      return field.value !== before || before.slice(range.start, range.end) === text
    },
    subscribe: listener => {
      const remove = add(listener)
      stop ??= listen()
      return () => {
        remove()
        if (count() > 0) return
        stop?.()
        stop = undefined
      }
    },
    get composing() {
      return isComposing
    },
    submit: () => field.form?.requestSubmit(),
  }
}

/** A native field holds no tokens. */
const textOf = (content: TokenContent): string =>
  typeof content === 'string' ? content : 'label' in content ? content.label : content.map(textOf).join('')

/** Waits until the event has reached the window: the page's own handlers may change the value again. */
function afterPageHandlers(field: TextField, event: Event, signal: AbortSignal, work: () => void) {
  const window = field.ownerDocument.defaultView
  const reachesWindow =
    window && event.bubbles && field.isConnected && (event.composed || !(field.getRootNode() instanceof ShadowRoot))
  if (!reachesWindow) return work()
  const finish = (arrived?: Event) => {
    if (arrived && arrived !== event) return
    clearTimeout(timer)
    window.removeEventListener('input', finish)
    if (!signal.aborted) work()
  }
  const timer = setTimeout(finish)
  window.addEventListener('input', finish)
}
