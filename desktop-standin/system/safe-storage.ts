import { createCipheriv, createDecipheriv, randomBytes } from 'node:crypto'
import { readFileSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { getPath } from '../app/paths.ts'
import { strict } from '../strict.ts'

type Offered =
  | 'decryptString'
  | 'decryptStringAsync'
  | 'encryptString'
  | 'encryptStringAsync'
  | 'isAsyncEncryptionAvailable'
  | 'isEncryptionAvailable'

export const safeStorage = strict<Pick<Electron.SafeStorage, Offered>>('safeStorage', {
  isEncryptionAvailable: isAvailable,
  encryptString: encrypt,
  decryptString: decrypt,
  isAsyncEncryptionAvailable: async () => isAvailable(),
  encryptStringAsync: async text => encrypt(text),
  decryptStringAsync: async data => ({ result: decrypt(data), shouldReEncrypt: false }),
})

function isAvailable(): boolean {
  return !process.env.STANDIN_NO_ENCRYPTION
}

function encrypt(text: string): Buffer {
  // Without a keyring Linux still encrypts, with a key that everybody knows; the first letters tell.
  const tag = process.env.STANDIN_NO_KEYRING ? 'v10' : 'v11'
  const start = Buffer.concat([Buffer.from(tag), randomBytes(START - tag.length)])
  const cipher = createCipheriv('aes-256-gcm', key(), start)
  const data = Buffer.concat([cipher.update(text, 'utf8'), cipher.final()])
  return Buffer.concat([start, cipher.getAuthTag(), data])
}

function decrypt(data: Buffer): string {
  const decipher = createDecipheriv('aes-256-gcm', key(), data.subarray(0, START))
  decipher.setAuthTag(data.subarray(START, START + TAG))
  return Buffer.concat([decipher.update(data.subarray(START + TAG)), decipher.final()]).toString()
}

/** The profile's own key. A real system keeps it in the person's keychain. */
function key(): Buffer {
  if (!isAvailable()) throw new Error('Error while encrypting or decrypting: Encryption is not available.')
  const file = join(getPath('userData'), 'standin-key')
  try {
    return readFileSync(file)
  } catch {
    const made = randomBytes(32)
    writeFileSync(file, made, { mode: 0o600, flag: 'wx' })
    return made
  }
}

const START = 12
const TAG = 16
