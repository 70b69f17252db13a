import type { ChangeDetails } from '#kit/core/state/change.ts'

/**
 * Moves the focus from a tab to the form's field, for who chose the tab with a mouse or a pen. Keys stay on the tabs, and
 * a finger would bring up its keyboard.
 */
export function thenTypeBelow({ source, event }: ChangeDetails): void {
  const form = event?.target instanceof Element && event.target.closest('form')
  if (!form || (source !== 'mouse' && source !== 'pen')) return
  // React draws what a press changes before that.
  queueMicrotask(() => form.querySelector('input')?.focus())
}
