import { randomId } from '#core/random-id.ts'
import { readStored, store } from '#src/lib/stored-text.ts'
import type { GifProviderId } from './gif-provider.ts'

const PROVIDER = 'quorvex/gif-provider'
const CUSTOMER = 'quorvex/gif-customer'

/** The provider that this person chose last. */
export function rememberedProvider(): GifProviderId | undefined {
  const stored = readStored(PROVIDER)
  return stored === 'klipy' || stored === 'giphy' ? stored : undefined
}

export const rememberProvider = (id: GifProviderId): void => store(PROVIDER, id)

/** By which KLIPY knows this browser, and nobody else does. */
export function gifCustomer(): string {
  const stored = readStored(CUSTOMER)
  if (stored) return stored
  const id = randomId()
  store(CUSTOMER, id)
  return id
}
