import { openSecureLink } from '#src/backend/open-secure-link.ts'

/** Opens the page of a connector's service in the browser. Its address comes from that service. */
export function openSignInPage(address: string): void {
  if (!openSecureLink(address)) throw new Error('The sign-in page isn’t safe to open.')
}
