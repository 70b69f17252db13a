import { isApple } from '#kit/core/input/page.ts'

/** Whether the key that shortcuts are made of is held: Command on Apple's keyboards, Control elsewhere. */
export const hasCommandKey = (event: KeyboardEvent): boolean => (isApple() ? event.metaKey : event.ctrlKey)

/** Whether the key submits the text: Enter alone with the shortcut "enter", with any other Enter and the command key. */
export function isSubmitKey(event: KeyboardEvent, shortcut: string): boolean {
  // While a word is composed, Enter only ends it.
  if (event.key !== 'Enter' || event.shiftKey || event.isComposing) return false
  return shortcut === 'enter' ? !hasCommandKey(event) && !event.altKey : hasCommandKey(event)
}
