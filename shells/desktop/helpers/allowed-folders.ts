import { constants, realpath } from 'node:fs/promises'
import { isAbsolute, relative, sep } from 'node:path'

/** True for the folder itself too. Both paths are absolute; links are not looked at. */
export function inside(folder: string, path: string): boolean {
  const way = relative(folder, path)
  return way !== '..' && !way.startsWith(`..${sep}`) && !isAbsolute(way)
}

/** Where the folders really are. Those that aren't absolute or don't exist allow nothing. */
export async function realFolders(folders: readonly string[]): Promise<readonly string[]> {
  const real = await Promise.all(folders.filter(isAbsolute).map(realPath))
  return real.filter(path => path !== undefined)
}

/** The path with every link followed; nothing when it doesn't lead anywhere. */
export const realPath = (path: string): Promise<string | undefined> => realpath(path).catch(() => undefined)

/** How a real path is opened: a link that has taken its place is refused, and a pipe waits for nobody. */
const AS_CHECKED = constants.O_NOFOLLOW | constants.O_NONBLOCK
export const TO_READ: number = constants.O_RDONLY | AS_CHECKED
export const TO_REPLACE: number = constants.O_WRONLY | constants.O_CREAT | constants.O_TRUNC | AS_CHECKED
