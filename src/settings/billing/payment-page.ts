import { defaultToaster } from '#kit/overlays/toast/toaster.ts'
import { backendUrl } from '#src/backend/backend.ts'
import { openWebLink } from '#src/lib/outside-link.ts'

export const PAGE_FAILED = "Couldn't open the payment page."

/** Where the pages on which people pay lead back to. */
export const billingReturnUrl = (): string => new URL(backendUrl('/plan/return'), location.href).href

/** Opens a page to pay on in the browser. */
export function openPaymentPage(address: string): boolean {
  const isOpen = isTrusted(address) && openWebLink(address)
  if (!isOpen) defaultToaster.error(PAGE_FAILED)
  return isOpen
}

/** Nobody pays over a connection that others can read, apart from a backend on the developer's own computer. */
const isTrusted = (address: string) =>
  URL.parse(address)?.protocol === 'https:' || new URL(billingReturnUrl()).protocol === 'http:'
