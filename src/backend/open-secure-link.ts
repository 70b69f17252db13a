import { openWebLink } from '#src/lib/outside-link.ts'
import { backendAddress } from './backend-address.ts'

/**
 * Opens a page in the browser to which the backend sends people to pay or to sign in. False when others could read along:
 * only a backend on the developer's own computer may send them to such a page.
 */
export const openSecureLink = (address: string): boolean => isSecure(address) && openWebLink(address)

const isSecure = (address: string) =>
  URL.parse(address)?.protocol === 'https:' || new URL(backendAddress('/'), location.href).protocol === 'http:'
