/**
 * Gives the list the focus from a button that is about to go away. Who pressed it in the middle of a text goes on there:
 * such a button takes no focus from the pointer.
 */
export function focusList(list: HTMLElement | null): void {
  if (!document.activeElement?.matches(':read-write')) list?.focus({ preventScroll: true })
}
