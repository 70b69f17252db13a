import { z } from '#core/zod.ts'
import { readBytes, storedFile, writeBytes } from '../files/stored-files.ts'
import type { MakeChange } from '../server/change.ts'
import { json, Refusal, type Ask, type Routes } from '../server/endpoint.ts'
import { fileAnswer } from '../server/files.ts'
import { readSigned } from '../server/signing.ts'
import type { Store } from '../server/store.ts'

const Put = z.object({ do: z.literal('put'), key: z.string(), size: z.number(), type: z.string() })
const Get = z.object({ do: z.literal('get'), key: z.string(), name: z.string(), inline: z.boolean() })

const expired = () => new Refusal(403, 'FORBIDDEN', 'This address has expired')
const tokenOf = ({ url }: Ask) => url.pathname.slice('/api/files/'.length)

/** The signed addresses at which the bytes of files arrive and are read. */
export const fileRoutes = (change: MakeChange, store: Store): Routes => ({
  async 'PUT /api/files/*'(ask) {
    const put = readSigned(store, tokenOf(ask), Put)
    if (!put) throw expired()
    const bytes = await ask.body(put.size)
    if (bytes.length !== put.size) throw new Refusal(400, 'WRONG_SIZE', `Send exactly ${put.size} bytes`)
    // The same ones may come again. Others would change a file that is finished.
    const known = readBytes(store, put.key)
    if (known && !known.equals(bytes)) throw expired()
    change(context => writeBytes(context, put.key, bytes, ask.headers['content-type'] ?? put.type))
    return json(null)
  },

  'GET /api/files/*'(ask) {
    const get = readSigned(store, tokenOf(ask), Get)
    if (!get) throw expired()
    const [known, bytes] = [storedFile(store, get.key), readBytes(store, get.key)]
    if (!known || !bytes) throw new Refusal(404, 'NOT_FOUND', 'No such file')
    return fileAnswer(ask, bytes, { ...known, ...get })
  },
})
