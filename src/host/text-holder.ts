import { defaultToaster } from '#kit/overlays/toast/toaster.ts'
import { HOLDS_TEXT } from '#src/lib/steps.ts'

/** More than a text takes to leave its field, where nothing but promises is waited for. No key comes between them. */
const MAX_SENDING_TICKS = 1_000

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
  field.addEventListener('keydown', event => {
    if (event.key !== 'Enter' || event.shiftKey || event.isComposing) return
    keep(event, new KeyboardEvent('keydown', { key: 'Enter', code: 'Enter', bubbles: true, cancelable: true }))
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
    /**
     * Does it all again in the field that has the focus now, as if it were done there: it hears of it, and can undo it.
     * With a draft that nobody could see yet, nothing is sent.
     */
    async giveTo(target: HTMLElement, hasDraft = false) {
      const { value, selectionEnd } = field
      field.value = ''
      let isApart = hasDraft
      const write = (text: string) => text && document.execCommand('insertText', false, (isApart ? ' ' : '') + text)
      for (const { text, act } of before.splice(0)) {
        write(text)
        isApart = act instanceof KeyboardEvent
        if (isApart && hasDraft) continue
        await Promise.resolve() // React has drawn it by then
        const written = contentOf(target)
        target.dispatchEvent(act)
        for (let tick = 0; isApart && tick < MAX_SENDING_TICKS; tick++) {
          await Promise.resolve()
          isApart = contentOf(target) === written
        }
      }
      write(value)
      for (let at = value.length; at > selectionEnd; at--) getSelection()?.modify('move', 'backward', 'character')
    },
  }
}

const contentOf = (field: HTMLElement) => (field instanceof HTMLTextAreaElement ? field.value : field.innerHTML)
