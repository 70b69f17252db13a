/** For the `ref` of a view that takes the place of another one. */
export const focusFirstField = (view: HTMLElement | null): void => view?.querySelector('input')?.focus()
