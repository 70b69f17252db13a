import type { FromPage } from './bridge-world.ts'

/** Tells the main process what happens to a page that the browser itself doesn't report. Runs as text. */
export function pageNews(tell: (message: FromPage) => void): void {
  // Events that aren't the browser's own come from the control.
  const report = (event: string, kind: 'blurred' | 'focused' | 'moved') =>
    addEventListener(event, ({ isTrusted }) => isTrusted && tell({ kind }))
  report('focus', 'focused')
  report('blur', 'blurred')
  report('resize', 'moved')
  report('visibilitychange', 'moved')

  addEventListener('DOMContentLoaded', () => {
    let title = ''
    const compare = () => {
      if (document.title !== title) tell({ kind: 'title', title: (title = document.title) })
    }
    compare()
    new MutationObserver(compare).observe(document.head, { childList: true, subtree: true, characterData: true })
  })

  const linkOf = (event: Event) =>
    event.composedPath().find(part => part instanceof HTMLAnchorElement && part.href !== '') as
      | HTMLAnchorElement
      | undefined

  const follow = (event: MouseEvent) => {
    const link = linkOf(event)
    if (event.defaultPrevented || !link || link.hasAttribute('download')) return
    const elsewhere = link.target !== '' && !/^_(self|top|parent)$/.test(link.target)
    if (!elsewhere && !event.ctrlKey && !event.metaKey && !event.shiftKey && event.button !== 1) return
    event.preventDefault()
    const disposition = event.shiftKey ? 'new-window' : 'foreground-tab'
    tell({ kind: 'open', url: link.href, frameName: link.target, disposition })
  }
  addEventListener('click', follow)
  addEventListener('auxclick', event => event.button === 1 && follow(event))

  addEventListener('keydown', ({ altKey, code, ctrlKey, defaultPrevented, metaKey, shiftKey }) => {
    if (defaultPrevented || !(altKey || ctrlKey || metaKey)) return
    const held = { alt: altKey, ctrl: ctrlKey, meta: metaKey, shift: shiftKey }
    const modifiers = Object.entries(held).flatMap(([name, isDown]) => (isDown ? [name] : []))
    tell({ kind: 'key', code, modifiers })
  })

  addEventListener('contextmenu', event => {
    if (event.defaultPrevented) return
    const [target] = event.composedPath()
    const image = target instanceof HTMLImageElement ? target : undefined
    const isEditable =
      target instanceof HTMLElement && (target.isContentEditable || target.matches('input:enabled, textarea:enabled'))
    const selectionText = String(getSelection() ?? '')
    const link = linkOf(event)
    const params = {
      x: event.clientX,
      y: event.clientY,
      linkURL: link?.href ?? '',
      linkText: link?.textContent ?? '',
      srcURL: image?.src ?? '',
      mediaType: image ? 'image' : 'none',
      isEditable,
      selectionText,
      misspelledWord: '',
      dictionarySuggestions: [],
      editFlags: {
        canCopy: selectionText !== '',
        canCut: isEditable && selectionText !== '',
        canPaste: isEditable,
        canSelectAll: true,
      },
    }
    tell({ kind: 'context-menu', params })
  })
}
