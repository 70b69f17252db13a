import { defaultToaster } from '#kit/overlays/toast/toaster.ts'
import { backendUrl } from '#src/backend/backend.ts'
import { openSecureLink } from '#src/backend/open-secure-link.ts'

export const PAGE_FAILED = "Couldn't open the payment page."

/** Where the pages on which people pay lead back to. */
export const billingReturnUrl = (): string => new URL(backendUrl('/plan/return'), location.href).href

/** Opens a page to pay on in the browser. An empty address says that nothing is left to pay there. */
export function openPaymentPage(address: string): boolean {
  if (address === '') return false
  const isOpen = openSecureLink(address)
  if (!isOpen) defaultToaster.error(PAGE_FAILED)
  return isOpen
}
