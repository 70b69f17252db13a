import { readFile } from 'node:fs/promises'
import { seenPlace } from '../places/places.ts'
import { json, type Ask, type Routes } from '../server/endpoint.ts'
import type { Store } from '../server/store.ts'

type Image = { readonly name: string; readonly fingerprint: string; readonly file: string }

/** Images that a project keeps with its infrastructure provider, by `<project> <image>`. */
export const infrastructureImages = (store: Store) => store.table<Image>('infrastructureImages')

/** The application downloads these itself; a failure names its kind in a header. */
export const infrastructureRoutes = (store: Store, person: (ask: Ask) => string): Routes => ({
  async 'GET /api/infrastructure/files'(ask) {
    const userId = person(ask)
    const wanted = Object.fromEntries(ask.url.searchParams)
    // A project and its channel have one id.
    if (!seenPlace(store, userId, `channel:${wanted.groupId}`)) return failure(403, 'denied')
    const image = infrastructureImages(store).get(`${wanted.groupId} ${wanted.imageId}`)
    if (!image) return failure(404, 'missing')
    if (image.fingerprint !== wanted.expectedFingerprint) return failure(409, 'stale')
    const body = await readFile(image.file)
    return {
      headers: {
        'content-type': 'application/octet-stream',
        'content-length': String(body.length),
        'content-disposition': `attachment; filename="${image.name}"`,
      },
      body,
    }
  },
})

const failure = (status: number, kind: string) =>
  json({ code: kind.toUpperCase() }, { status, headers: { 'x-infrastructure-transfer-error': kind } })
