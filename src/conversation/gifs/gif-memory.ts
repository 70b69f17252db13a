import { randomId } from '#core/random-id.ts'
import type { GifProviderId } from './gif-provider.ts'

const PROVIDER = 'quorvex/gif-provider'
const CUSTOMER = 'quorvex/gif-customer'

/** The provider that this person chose last. */
export function rememberedProvider(): GifProviderId | undefined {
  const stored = read(PROVIDER)
  return stored === 'klipy' || stored === 'giphy' ? stored : undefined
}

export const rememberProvider = (id: GifProviderId): void => write(PROVIDER, id)

/** By which KLIPY knows this browser, and nobody else does. */
export function gifCustomer(): string {
  const stored = read(CUSTOMER)
  if (stored) return stored
  const id = randomId()
  write(CUSTOMER, id)
  return id
}

function read(key: string): string | null {
  try {
    return localStorage.getItem(key)
  } catch {
    return null // storage is blocked
  }
}

function write(key: string, value: string) {
  try {
    localStorage.setItem(key, value)
  } catch {
    // It holds for this page.
  }
}
