import { whenThere } from '#src/lib/page-changes.ts'

/** Opens a card, and then the list of a field in it, such as "Status". */
export const fieldOpener = (field: string, openCard: () => void) => () => {
  openCard()
  whenThere(
    () => document.querySelector<HTMLElement>(`[role="dialog"] [role="combobox"][aria-label="${field}"]`),
    trigger => {
      trigger.focus()
      trigger.click()
    },
  )
}
