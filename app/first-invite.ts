import { existsSync } from 'node:fs'
import { readdir, stat, writeFile } from 'node:fs/promises'
import { join } from 'node:path'
import { app } from 'electron'

const CODE = /^[\w-]{1,64}$/
/** Browsers number the copies of a file. */
const INSTALLER = /^harborloom-([\w-]{1,64})(?: \d+)?\.dmg$/
const INSTALLER_MAX_AGE_MS = 7 * 24 * 3600 * 1000

/** The invitation from which somebody came to install the application; asked for once. */
export async function firstLaunchInvite(backend: string): Promise<string | null> {
  const asked = join(app.getPath('userData'), 'asked-for-invite')
  if (existsSync(asked)) return null
  const answer = await fetch(`${backend}/invite/pending`, { method: 'POST', cache: 'no-store' }).catch(() => undefined)
  if (!answer?.ok) return null // the next start asks again
  await writeFile(asked, '')
  const body: unknown = await answer.json().catch(() => undefined)
  const code = body instanceof Object && 'code' in body ? body.code : undefined
  return typeof code === 'string' && CODE.test(code) ? code : codeFromDownloads()
}

/** Where the page takes up an invitation: to a bot, to a server, or any other. */
export function invitePath(code: string): string {
  if (code.startsWith('bot-')) return `/bot/${code.slice('bot-'.length)}`
  if (code.startsWith('server-')) return `/join/${code.slice('server-'.length)}`
  return `/invite/${code}`
}

/** The code in the name of the newest installer, for invitations that the backend can't match to this computer. */
export async function codeFromDownloads(): Promise<string | null> {
  const folder = app.getPath('downloads')
  try {
    const names = await readdir(folder)
    const installers = await Promise.all(
      names.flatMap(name => {
        const code = INSTALLER.exec(name)?.[1]
        return code ? [stat(join(folder, name)).then(({ mtimeMs }) => ({ code, mtimeMs }))] : []
      }),
    )
    const [newest] = installers.toSorted((one, other) => other.mtimeMs - one.mtimeMs)
    return newest && newest.mtimeMs > Date.now() - INSTALLER_MAX_AGE_MS ? newest.code : null
  } catch {
    return null // nobody may look into the folder
  }
}
