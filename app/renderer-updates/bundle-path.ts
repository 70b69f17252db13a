import { normalize } from 'node:path/posix'

/** The path as bundles list it, or nothing when it leads out of the bundle or nowhere. */
export function normalizeRendererPath(path: string): string | undefined {
  const relative = path.replace(/^\/+/, '')
  if (!relative || /[\\\0]/.test(relative)) return undefined
  const normal = normalize(relative)
  return normal === '.' || normal === '..' || normal.startsWith('../') ? undefined : normal
}
