import { mkdir, readFile, writeFile } from 'node:fs/promises'
import { join } from 'node:path'
import type { MakeChange } from '../server/change.ts'
import { json, Refusal, type Ask, type Routes } from '../server/endpoint.ts'
import type { Store } from '../server/store.ts'

type Upload = { readonly name: string; readonly type: string; readonly by: string; readonly at: string }

const uploads = (store: Store) => store.table<Upload>('uploads')

/** Files that people add. Messages and records name them as `<key>/<name>`; only who knows the key finds the file. */
export function uploadRoutes(folder: string, change: MakeChange, store: Store, person: (ask: Ask) => string): Routes {
  return {
    async 'POST /api/uploads'(ask) {
      const by = person(ask)
      const name = ask.url.searchParams.get('name') ?? 'file'
      const type = ask.headers['content-type'] ?? 'application/octet-stream'
      const body = await ask.body()
      await mkdir(folder, { recursive: true })
      const key = crypto.randomUUID()
      await writeFile(join(folder, key), body)
      change(({ now }) => uploads(store).put(key, { name, type, by, at: now }))
      return json({ key })
    },

    async 'GET /api/uploads/*'(ask) {
      person(ask)
      const [key = ''] = decodeURIComponent(ask.url.pathname.slice('/api/uploads/'.length)).split('/')
      const upload = uploads(store).get(key)
      if (!upload) throw new Refusal(404, 'NOT_FOUND', 'No such file')
      return {
        headers: {
          'content-type': upload.type,
          'content-disposition': `${upload.type.startsWith('image/') ? 'inline' : 'attachment'}; ${fileName(upload.name)}`,
          // Somebody else's file never runs as a page of the backend.
          'content-security-policy': 'sandbox',
          'x-content-type-options': 'nosniff',
          'cache-control': 'private, max-age=31536000, immutable',
        },
        body: await readFile(join(folder, key)),
      }
    },
  }
}

/** The name of a file for the header `content-disposition`, whatever characters it has. */
export const fileName = (name: string) =>
  `filename*=UTF-8''${encodeURIComponent(name).replace(/['()*]/g, mark => `%${mark.charCodeAt(0).toString(16)}`)}`
