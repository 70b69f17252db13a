import { isFocusVisible } from '#kit/core/input/modality.ts'
import { isSearching } from '#src/host/arrival.ts'

const PANE = '[data-mw-pane]'
/** One that a side panel covers is inert. */
const MAIN = 'main:not([inert])'
const MESSAGE = '[data-slot="chat-message-row"]'
const COMPOSER = '[data-slot="composer"] :is(textarea, [contenteditable="true"])'

/**
 * Where the keys go when what had the focus is gone, and nothing beside it in the element takes it: into the composer of
 * the conversation, and else to the main pane. Neither another message nor the sidebar is a good heir.
 */
export function focusHome(scope: Element): HTMLElement | null | undefined {
  if (isSearching()) return document.body // until the field for it is there
  // With the keys one goes on in the message. After a press, its actions would only stay there unseen.
  const isInMessage = scope.matches(MESSAGE) ? isFocusVisible() : scope.closest(MESSAGE)
  const isAmongMessages = scope.closest('[role="log"]') && !isInMessage
  const conversation = isAmongMessages ? scope.closest(PANE) : scope
  const composer = conversation?.querySelector<HTMLElement>(COMPOSER)
  if (composer?.checkVisibility()) return composer
  const main = scope.matches(MAIN) ? scope : scope.querySelector(MAIN)
  return main instanceof HTMLElement ? focusable(main) : undefined
}

/**
 * Takes out of the conversation who asks for a search where there is none. The word that follows isn't for everybody, and
 * from a message it would get into the composer, too.
 */
export function leaveComposer(): void {
  const focused = document.activeElement
  if (focused instanceof HTMLElement && focused.matches(`${COMPOSER}, :not(:read-write)`)) focused.blur()
}

/** It takes the focus only now: a press on its empty parts shall not give it any. */
function focusable(pane: HTMLElement): HTMLElement {
  pane.tabIndex = -1
  pane.addEventListener('blur', () => pane.removeAttribute('tabindex'), { once: true })
  return pane
}
