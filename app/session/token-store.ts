import { readFile, rm, writeFile } from 'node:fs/promises'
import { join } from 'node:path'
import { app, safeStorage } from 'electron'
import { resolveInjectedToken } from '../injected-token.ts'
import { rename } from '../runtime/rename.ts'

/** The bearer token, kept over restarts where the system can encrypt it. */
export function createTokenStore() {
  const file = () => join(app.getPath('userData'), 'session.bin')
  /** Undefined until it is known whether somebody is signed in. */
  let known: string | null | undefined
  let loading: Promise<void> | undefined
  let saving = Promise.resolve(true)
  let unreadable = false

  async function load() {
    const injected = resolveInjectedToken(app.isPackaged, process.env.QUORVEX_E2E_TOKEN)
    const stored = injected ?? (await readStored())
    if (known === undefined) known = stored // somebody may have signed in or out meanwhile
  }

  async function readStored(): Promise<string | null | undefined> {
    try {
      const { result } = await safeStorage.decryptStringAsync(await readFile(file()))
      unreadable = false
      return result
    } catch (error) {
      // The person's keychain may still be locked: the next call tries again.
      unreadable = !isMissing(error)
      return unreadable ? undefined : null
    }
  }

  async function save(token: string | null) {
    // It may hold a guest's only key to the account.
    if (unreadable) rename(file(), `${file()}.unreadable`)
    unreadable = false
    const secret = token && (await encrypt(token))
    if (!secret) return rm(file(), { force: true })
    // A crash in the middle of writing must not sign anybody out.
    await writeFile(`${file()}.new`, secret, { mode: 0o600 })
    rename(`${file()}.new`, file())
  }

  return {
    async token(): Promise<string | null> {
      if (known === undefined) {
        loading ??= load().finally(() => (loading = undefined))
        await loading
      }
      return known ?? null
    },

    /** Whether the system still keeps to itself who is signed in. */
    isLocked: () => unreadable && known === undefined,

    /** Null forgets the token. Tells whether it could be saved; else it holds for this run, as on a full disk. */
    keep(token: string | null): Promise<boolean> {
      known = token
      // One after the other, so that the file ends with the token kept last.
      saving = saving
        .then(() => save(token))
        .then(
          () => true,
          (error: unknown) => {
            console.error("Couldn't save the sign-in", error)
            return false
          },
        )
      return saving
    },
  }
}

/** Nothing where the system keeps no secrets. */
async function encrypt(token: string): Promise<Buffer | undefined> {
  if (!(await safeStorage.isAsyncEncryptionAvailable())) return undefined
  const secret = await safeStorage.encryptStringAsync(token)
  return process.platform === 'linux' && secret.toString('latin1', 0, 3) === KNOWN_KEY ? undefined : secret
}

/** Linux without a keyring encrypts too, but with a key that everybody knows. It marks what it encrypted so. */
const KNOWN_KEY = 'v10'

const isMissing = (error: unknown) => error instanceof Error && 'code' in error && error.code === 'ENOENT'
