import { createPublicKey, verify } from 'node:crypto'
import { ml_dsa87 } from '@noble/post-quantum/ml-dsa.js'
import { canonicalManifestPayload, type RendererManifest } from './manifest.ts'
import type { PinnedKey, PinnedKeys } from './pinned-keys.ts'

/** Never throws: whatever can't be verified isn't trusted. */
export function verifyRendererManifestSignature(manifest: RendererManifest, keys: PinnedKeys): boolean {
  const { signature } = manifest
  const key = signature && keys.get(signature.kid)
  if (!signature || key?.alg !== signature.alg) return false
  const text = Buffer.from(canonicalManifestPayload(manifest))
  try {
    return VERIFY[key.alg](key.publicKeyPem, text, Buffer.from(signature.sig, 'base64url'))
  } catch {
    return false
  }
}

type Verify = (pem: string, text: Uint8Array, signature: Uint8Array) => boolean

const VERIFY: Readonly<Record<PinnedKey['alg'], Verify>> = {
  ed25519(pem, text, signature) {
    const key = createPublicKey(pem)
    return key.asymmetricKeyType === 'ed25519' && verify(null, text, key, signature)
  },

  'ml-dsa-87'(pem, text, signature) {
    const der = Buffer.from(pem.replace(/-----[^-]+-----|\s/g, ''), 'base64')
    const key = der.subarray(ML_DSA_87_HEAD.length)
    if (key.length !== ML_DSA_87_BYTES || !der.subarray(0, ML_DSA_87_HEAD.length).equals(ML_DSA_87_HEAD)) return false
    return ml_dsa87.verify(signature, text, key)
  },
}

/** Stands before the bytes of every such key; Node.js can't read them itself. */
const ML_DSA_87_HEAD = Buffer.from('30820a32300b060960864801650304031303820a2100', 'hex')
const ML_DSA_87_BYTES = 2592
