import type { Key } from '#bridge/host.ts'
import { defaultToaster } from '#kit/overlays/toast/toaster.ts'
import { whenThere } from '#src/lib/page-changes.ts'
import { HOLDS_TEXT } from '#src/lib/steps.ts'

/** After so long, nothing has come of a key. */
const MAX_EFFECT_MS = 1_000

export type TextHolder = ReturnType<typeof makeTextHolder>

/**
 * A field that nobody sees. It holds what somebody writes until the right one is there, and what Enter and pasted files
 * would have done with that.
 */
export function makeTextHolder() {
  const field = document.createElement('textarea')
  /** Texts, and what was done then. */
  const before: { readonly text: string; readonly act: Event }[] = []
  const keep = (event: Event, act: Event) => {
    event.preventDefault()
    before.push({ text: field.value, act })
    field.value = ''
  }
  const keepKey = (event: KeyboardEvent) => keep(event, new KeyboardEvent(event.type, event))
  field.addEventListener('keydown', event => {
    if (event.key === 'Enter' && !event.shiftKey && !event.isComposing) keepKey(event)
  })
  field.addEventListener('paste', event => {
    const clipboardData = new DataTransfer()
    for (const file of event.clipboardData?.files ?? []) clipboardData.items.add(file)
    if (clipboardData.files.length === 0) return
    keep(event, new ClipboardEvent('paste', { clipboardData, bubbles: true, cancelable: true }))
  })
  let isComposing = false
  field.addEventListener('compositionstart', () => (isComposing = true))
  field.addEventListener('compositionend', () => (isComposing = false))
  field.ariaLabel = 'Opening…'
  field.tabIndex = -1
  field.wrap = 'off' // Home leads to the start of a line, and the field is narrow
  for (const name of [HOLDS_TEXT, 'data-agent-hidden', 'data-follow-ignore']) field.setAttribute(name, '')
  field.style.cssText =
    'position: fixed; inset: 0 auto auto 0; width: 1px; height: 1px; opacity: 0; pointer-events: none'

  return {
    field,
    isComposing: () => isComposing,
    /** All that was written, for where nothing is sent. */
    take(): string {
      const acts = before.splice(0)
      if (acts.some(({ act }) => act instanceof ClipboardEvent))
        defaultToaster('What you pasted isn’t kept. Paste it again where it belongs.')
      const text = [...acts.map(({ text: written }) => written), field.value].filter(Boolean).join('\n')
      field.value = ''
      return text
    },
    /** For a shortcut that nobody hears yet. */
    keepKey,
    /** As if the key were pressed in the field. */
    press(pressed: Key) {
      const event = new KeyboardEvent('keydown', { ...pressed, bubbles: true, cancelable: true })
      if (pressed.key === 'Enter' || hasShortcut(event)) keepKey(event)
      else if (pressed.key === 'Backspace') field.value = field.value.slice(0, -1)
      else if (pressed.key.length === 1) field.value += pressed.key
    },
    /**
     * Does it all again where the focus is now, as if it were done there: the field hears of it, and can undo it. Nothing
     * is sent from there when they couldn't see the place or its draft.
     */
    async giveTo(target: HTMLElement, sends = true) {
      const { value, selectionEnd } = field
      field.value = ''
      let isApart = !sends && (target instanceof HTMLTextAreaElement ? target.value : target.textContent) !== ''
      const write = (text: string) => text && document.execCommand('insertText', false, (isApart ? ' ' : '') + text)
      for (const { text, act } of before.splice(0)) {
        write(text)
        const active = document.activeElement ?? target
        isApart = act instanceof KeyboardEvent
        // A dialog that closes shows the message behind it before the next one opens.
        const isSeen = active === target ? sends : !active.closest('[data-writes-to]')
        if (!isSeen && act instanceof KeyboardEvent && !hasShortcut(act)) continue
        await Promise.resolve() // React has drawn it by then
        if (act instanceof KeyboardEvent) isApart = !(await hasEffect(act, active))
        else active.dispatchEvent(act)
      }
      write(value)
      for (let at = value.length; at > selectionEnd; at--) getSelection()?.modify('move', 'backward', 'character')
    },
  }
}

/** Presses the key, and waits until the field shows it, such as when its text has left, or the focus is elsewhere. */
async function hasEffect(key: KeyboardEvent, field: Element): Promise<boolean> {
  const before = contentOf(field)
  if (field.dispatchEvent(key)) {
    const form = key.key === 'Enter' && field instanceof HTMLInputElement && field.form
    if (!form) return false // nobody has taken it
    form.requestSubmit() // as the browser does for a real key only
  }
  return new Promise(resolve => {
    setTimeout(() => resolve(false), MAX_EFFECT_MS)
    whenThere(
      () => field !== document.activeElement || contentOf(field) !== before,
      () => resolve(true),
    )
  })
}

const contentOf = (field: Element) => (field instanceof HTMLTextAreaElement ? field.value : field.innerHTML)

/** Where it stands outside of dialogs. If it came and went in the body itself, the browser would restyle the whole page. */
export function besidePage(): HTMLElement {
  if (!beside.isConnected) document.body.append(beside)
  return beside
}
const beside = document.createElement('div')
beside.style.cssText = 'position: fixed; inset: 0 auto auto 0; width: 1px; height: 1px; contain: strict'

/** Whether the key does something else than writing. */
export const hasShortcut = ({ key, altKey, ctrlKey, metaKey }: Key): boolean =>
  (altKey || ctrlKey || metaKey) && !/^(?:Alt|Control|Meta|Shift)/.test(key)
