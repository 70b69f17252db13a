import { join, sep } from 'node:path'
import { pathToFileURL } from 'node:url'
import { net } from 'electron'
import { mimeTypeForPath } from './mime-types.ts'

/** A file of the active page bundle. */
export type RendererFile = { readonly filePath: string; readonly contentType?: string }

/** All that a host of the scheme other than the pages' own answers. */
export type HostDocument = { readonly html: string; readonly csp: string }

type Pages = {
  /** Holds the pages that came with the application. */
  readonly folder: string
  readonly csp: string
  /** Finds the file that an applied page bundle has for a path; nothing leaves it to the shipped pages. */
  readonly resolveRendererFile?: (path: string) => RendererFile | undefined | Promise<RendererFile | undefined>
  readonly otherHosts?: Readonly<Record<string, HostDocument>>
}

/** Names in this folder hold a hash of the content. A file that changes gets another name, whatever bundle it is from. */
const HASHED = '/assets/'

/** Answers the pages' requests for their files. */
export const servePages =
  ({ folder, csp, resolveRendererFile, otherHosts = {} }: Pages) =>
  async (request: Request): Promise<Response> => {
    const { host, pathname } = new URL(request.url)
    const other = Object.hasOwn(otherHosts, host) && otherHosts[host]
    if (other) return documentOf(other)

    const path = decodeURIComponent(pathname)
    const applied = await resolveRendererFile?.(path)
    const file = applied?.filePath ?? join(folder, path)
    if (!applied && !file.startsWith(folder + sep)) return notFound()

    // The headers hold the range that a player asks for.
    const read = await net.fetch(pathToFileURL(file).href, { headers: request.headers }).catch(() => undefined)
    if (!read) return notFound()
    const headers = new Headers(read.headers)
    // An answer that is made anew loses the type that the shell has found.
    headers.set('Content-Type', applied?.contentType ?? mimeTypeForPath(path))
    headers.set('Content-Security-Policy', csp)
    // The browser then keeps its compiled code as well.
    headers.set('Cache-Control', path.startsWith(HASHED) ? 'public, max-age=31536000, immutable' : 'no-cache')
    return new Response(read.body, { status: read.status, headers })
  }

const documentOf = ({ html, csp }: HostDocument) =>
  new Response(html, { headers: { 'Content-Type': 'text/html; charset=utf-8', 'Content-Security-Policy': csp } })
const notFound = () => new Response('Not found', { status: 404 })
