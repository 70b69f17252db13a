import { listStep } from '#kit/behaviours/list-keys.ts'
import { matchShortcut } from '#kit/behaviours/match-shortcut.ts'
import { hasModifier, isApple } from '#kit/core/input/page.ts'
import { isComposing } from '#kit/core/parts/part-handlers.ts'
import type { PopupController } from '#kit/overlays/popup/popup-controller.ts'
import type { createTriggerChooser } from './trigger-chooser.ts'
import type { TriggerLevels } from './trigger-levels.ts'
import type { TriggerList } from './trigger-list.ts'
import type { TriggerMenuContext } from './trigger-menu-state.ts'

type Setup = {
  readonly levels: TriggerLevels
  readonly chooser: ReturnType<typeof createTriggerChooser>
  readonly list: TriggerList
  readonly popup: PopupController
}

const DEFAULT_SHORTCUT = 'ctrl+space'

/** Handles the editor's keys while suggestions are shown; the others go on to the editor. */
export function createTriggerKeys(context: TriggerMenuContext, { levels, chooser, list, popup }: Setup) {
  const { store } = context
  const handle = (event: KeyboardEvent): boolean => {
    const { open, highlighted, argument } = store.get()
    const { key } = event
    const step = listStep(event, { apple: isApple() })
    if (step !== undefined) {
      if (!open || (key.startsWith('Arrow') && (event.altKey || event.metaKey))) return false
      store.set({ navigated: true })
      list.listbox.move(step, event)
      return true
    }
    if (key === 'Enter' && !hasModifier(event)) {
      if (!open && argument === null) return false
      if (argument !== null) chooser.accept(event)
      else if (highlighted !== null) chooser.choose(highlighted, event)
      return true
    }
    if (key === 'Tab' && !hasModifier(event)) {
      if (argument !== null) chooser.accept(event, { tab: true })
      else if (open && highlighted !== null) chooser.choose(highlighted, event, { tab: true })
      else return false
      return true
    }
    if (key === 'Escape') {
      // The popup gets it before the editor, where Escape may mean something else.
      if (open) popup.keydown(event)
      else levels.end('escape-key', event, { dismiss: true })
      return !open
    }
    if (key === 'Home' || key === 'End') levels.end('caret-move', event)
    return false
  }

  return (event: KeyboardEvent) => {
    if (event.defaultPrevented || isComposing(event)) return
    const shortcut = context.options().shortcut ?? DEFAULT_SHORTCUT
    const isShortcut = shortcut !== '' && matchShortcut(event, shortcut) !== undefined
    // Even when the page's own `onSelect` throws, the editor must not send what is half typed.
    let isHandled = true
    try {
      isHandled = isShortcut ? levels.reopen('shortcut', event) : levels.current() !== undefined && handle(event)
    } finally {
      if (isHandled) event.preventDefault()
    }
  }
}
