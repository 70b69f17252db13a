import type { RendererSignature } from './manifest.ts'

/** A publisher's key that this application trusts. */
export type PinnedKey = { readonly alg: RendererSignature['alg']; readonly publicKeyPem: string }
export type PinnedKeys = ReadonlyMap<string, PinnedKey>

/** The trusted key of the environment, by its id; without one no page bundle is accepted. */
export function configuredPublicKeys(): PinnedKeys | undefined {
  const publicKeyPem = process.env.QUORVEX_RENDERER_PUBLIC_KEY?.trim()
  if (!publicKeyPem) return undefined
  const alg = process.env.QUORVEX_RENDERER_PUBLIC_KEY_ALG === 'ml-dsa-87' ? 'ml-dsa-87' : 'ed25519'
  return new Map([[process.env.QUORVEX_RENDERER_PUBLIC_KEY_ID?.trim() || 'k1', { alg, publicKeyPem }]])
}
