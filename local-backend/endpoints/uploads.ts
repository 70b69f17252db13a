import { mkdir, readFile, writeFile } from 'node:fs/promises'
import { join } from 'node:path'
import { uploadOf } from '../places/messages.ts'
import { servers } from '../places/places.ts'
import { seesScope } from '../places/scopes.ts'
import { seesUpload, uploads } from '../places/uploads.ts'
import type { MakeChange } from '../server/change.ts'
import { json, notAllowed, Refusal, type Ask, type Routes } from '../server/endpoint.ts'
import { fileAnswer } from '../server/files.ts'
import type { Store } from '../server/store.ts'

/** Files that people add. Messages and records name them as `<key>/<name>`; only who knows the key finds the file. */
export function uploadRoutes(folder: string, change: MakeChange, store: Store, person: (ask: Ask) => string): Routes {
  return {
    async 'POST /api/uploads'(ask) {
      const by = person(ask)
      const name = ask.url.searchParams.get('name') ?? 'file'
      const placeId = ask.url.searchParams.get('placeId')
      if (placeId && !seesScope(store, by, placeId)) throw notAllowed()
      const type = ask.headers['content-type'] ?? 'application/octet-stream'
      const body = await ask.body()
      await mkdir(folder, { recursive: true })
      const key = crypto.randomUUID()
      await writeFile(join(folder, key), body)
      change(({ now }) =>
        uploads(store).put(key, { name, type, size: body.length, by, at: now, ...(placeId && { placeId }) }),
      )
      return json({ key })
    },

    async 'GET /api/uploads/*'(ask) {
      const value = decodeURIComponent(ask.url.pathname.slice('/api/uploads/'.length))
      const key = uploadOf(value)
      const upload = uploads(store).get(key)
      const isSeen = isServerImage(store, value) || seesUpload(store, person(ask), key)
      if (!upload || !isSeen) throw new Refusal(404, 'NOT_FOUND', 'No such file')
      const inline = upload.type.startsWith('image/')
      const answer = fileAnswer(ask, await readFile(join(folder, key)), { ...upload, inline })
      return { ...answer, headers: { ...answer.headers, 'cache-control': 'private, max-age=31536000, immutable' } }
    },
  }
}

/** An invite shows its server to people who aren't signed in yet. */
const isServerImage = (store: Store, value: string) =>
  [...servers(store).values()].some(({ icon, banner }) => icon === value || banner === value)
