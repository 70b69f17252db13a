import { readFile } from 'node:fs/promises'
import { json, type Ask, type Routes } from '../server/endpoint.ts'
import type { Store } from '../server/store.ts'
import { fileName } from './uploads.ts'

type Image = { readonly name: string; readonly type: string; readonly fingerprint: string; readonly file: string }

/** Images that a project keeps with its infrastructure provider, by `<project> <image>`. */
export const infrastructureImages = (store: Store) => store.table<Image>('infrastructureImages')

/** The application downloads these itself; a failure names its kind in a header. */
export const infrastructureRoutes = (store: Store, person: (ask: Ask) => string): Routes => ({
  async 'GET /api/infrastructure/files'(ask) {
    person(ask)
    const wanted = Object.fromEntries(ask.url.searchParams)
    const image = infrastructureImages(store).get(`${wanted.groupId} ${wanted.imageId}`)
    if (!image) return failure(404, 'missing')
    if (image.fingerprint !== wanted.expectedFingerprint) return failure(409, 'stale')
    return {
      headers: { 'content-type': image.type, 'content-disposition': `attachment; ${fileName(image.name)}` },
      body: await readFile(image.file),
    }
  },
})

const failure = (status: number, kind: string) =>
  json({ code: kind.toUpperCase() }, { status, headers: { 'x-infrastructure-transfer-error': kind } })
