import { createPublicKey, verify } from 'node:crypto'
import { canonicalManifestPayload, type RendererManifest, type RendererSignature } from './manifest.ts'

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

/** Never throws: whatever can't be verified isn't trusted. */
export async function verifyRendererManifestSignature(manifest: RendererManifest, keys: PinnedKeys): Promise<boolean> {
  const { signature } = manifest
  const key = signature && keys.get(signature.kid)
  if (!signature || key?.alg !== signature.alg) return false
  const text = Buffer.from(canonicalManifestPayload(manifest))
  try {
    return await VERIFY[key.alg](key.publicKeyPem, text, Buffer.from(signature.sig, 'base64url'))
  } catch {
    return false
  }
}

type Verify = (pem: string, text: Uint8Array, signature: Uint8Array) => boolean | Promise<boolean>

const VERIFY: Readonly<Record<PinnedKey['alg'], Verify>> = {
  ed25519(pem, text, signature) {
    const key = createPublicKey(pem)
    return key.asymmetricKeyType === 'ed25519' && verify(null, text, key, signature)
  },

  async 'ml-dsa-87'(pem, text, signature) {
    const der = Buffer.from(pem.replace(/-----[^-]+-----|\s/g, ''), 'base64')
    const key = der.subarray(ML_DSA_87_HEAD.length)
    if (key.length !== ML_DSA_87_BYTES || !der.subarray(0, ML_DSA_87_HEAD.length).equals(ML_DSA_87_HEAD)) return false
    // Its tables take time to build, which a start with another key needn't spend.
    const { ml_dsa87 } = await import('@noble/post-quantum/ml-dsa.js')
    return ml_dsa87.verify(signature, text, key)
  },
}

/** Stands before the bytes of every such key; Node.js can't read them itself. */
const ML_DSA_87_HEAD = Buffer.from('30820a32300b060960864801650304031303820a2100', 'hex')
const ML_DSA_87_BYTES = 2592
