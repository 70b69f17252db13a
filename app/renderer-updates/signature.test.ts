import { generateKeyPairSync, sign, type KeyObject } from 'node:crypto'
import { ml_dsa87 } from '@noble/post-quantum/ml-dsa.js'
import { afterEach, expect, test, vi } from 'vitest'
import { canonicalManifestPayload, rendererManifestSchema, type RendererManifest } from './manifest.ts'
import { configuredPublicKeys, type PinnedKey } from './pinned-keys.ts'
import { verifyRendererManifestSignature } from './signature.ts'

const file = { sha512: 'ab'.repeat(64), size: 3 }
const manifest: RendererManifest = {
  id: 'b2',
  shellApi: 1,
  builtAt: '2026-01-01T00:00:00.000Z',
  files: { 'a.js': file },
}
const text = Buffer.from(canonicalManifestPayload(manifest))

const pemOf = (key: KeyObject) => key.export({ type: 'spki', format: 'pem' }).toString()
const pair = generateKeyPairSync('ed25519')
const ed25519: PinnedKey = { alg: 'ed25519', publicKeyPem: pemOf(pair.publicKey) }
const edSignature = sign(null, text, pair.privateKey)

const { publicKey, secretKey } = ml_dsa87.keygen()
const der = Buffer.concat([Buffer.from('30820a32300b060960864801650304031303820a2100', 'hex'), publicKey])
const mlDsa87: PinnedKey = {
  alg: 'ml-dsa-87',
  publicKeyPem: `-----BEGIN PUBLIC KEY-----\n${der.toString('base64')}\n-----END PUBLIC KEY-----`,
}

const rsa = generateKeyPairSync('rsa', { modulusLength: 2048 })
const rsaAsEd25519: PinnedKey = { alg: 'ed25519', publicKeyPem: pemOf(rsa.publicKey) }

afterEach(() => vi.unstubAllEnvs())

test('the signed text has its files in one order for all languages, and nothing unknown', () => {
  const paths = ['hub.js', 'b.js', '9', 'C.js', 'chunk-a.js', 'B.js', 'é"\n.js', 'a.js', '.x']
  const files = Object.fromEntries(paths.map(path => [path, { mode: 7, size: 3, sha512: file.sha512 }]))
  const read = rendererManifestSchema.parse({ ...manifest, files, note: 'dropped' })
  const signed = ['.x', '9', 'a.js', 'b.js', 'B.js', 'C.js', 'chunk-a.js', 'é\\"\\n.js', 'hub.js']
  const members = signed.map(path => `"${path}":{"sha512":"${file.sha512}","size":3}`)
  expect(canonicalManifestPayload(read)).toBe(
    `quorvex-renderer-manifest-v1\n{"id":"b2","shellApi":1,"builtAt":"2026-01-01T00:00:00.000Z","files":{${members.join()}}}`,
  )
})

test.each([
  ['an Ed25519 key', ed25519, edSignature, {}, true],
  ['an ML-DSA-87 key', mlDsa87, ml_dsa87.sign(text, secretKey), {}, true],
  ['a changed manifest', ed25519, edSignature, { builtAt: '2026-01-02T00:00:00.000Z' }, false],
  ['a changed manifest under ML-DSA-87', mlDsa87, ml_dsa87.sign(text, secretKey), { id: 'b3' }, false],
  ['another algorithm', mlDsa87, edSignature, {}, false],
  ['a key of another kind', rsaAsEd25519, sign(null, text, rsa.privateKey), {}, false],
  ['a key that can’t be read', { ...ed25519, publicKeyPem: 'key' }, edSignature, {}, false],
  ['a signature of the wrong length', mlDsa87, edSignature, {}, false],
])('%s', (_case, key, bytes, changes, isTrusted) => {
  const signature = { alg: key.alg, kid: 'k1', sig: Buffer.from(bytes).toString('base64url') }
  const signed = { ...manifest, ...changes, signature }
  expect(verifyRendererManifestSignature(signed, new Map([['k1', key]]))).toBe(isTrusted)
})

test('only a signature by the named key and algorithm counts', () => {
  const signature = { alg: 'ed25519', kid: 'k1', sig: edSignature.toString('base64url') } as const
  const verify = (given: RendererManifest) => verifyRendererManifestSignature(given, new Map([['k1', ed25519]]))
  expect(verify({ ...manifest, signature })).toBe(true)
  expect(verify({ ...manifest, signature: { ...signature, kid: 'k2' } })).toBe(false)
  expect(verify({ ...manifest, signature: { ...signature, alg: 'ml-dsa-87' } })).toBe(false)
  expect(verify(manifest)).toBe(false)
})

test.each([
  [{}, undefined],
  [{ KEY: ' \n', KEY_ID: 'k2' }, undefined],
  [{ KEY: ' pem\n' }, ['k1', 'ed25519']],
  [{ KEY: 'pem', KEY_ID: ' k2 ', KEY_ALG: 'ml-dsa-87' }, ['k2', 'ml-dsa-87']],
  [{ KEY: 'pem', KEY_ID: ' ', KEY_ALG: 'ML-DSA-87' }, ['k1', 'ed25519']],
])('the environment %o names the key %o', (settings, expected) => {
  for (const [name, value] of Object.entries(settings)) vi.stubEnv(`QUORVEX_RENDERER_PUBLIC_${name}`, value)
  const [id, alg] = expected ?? []
  expect(configuredPublicKeys()).toEqual(expected && new Map([[id, { alg, publicKeyPem: 'pem' }]]))
})
