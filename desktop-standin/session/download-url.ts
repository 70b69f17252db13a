import { createWriteStream } from 'node:fs'
import { basename } from 'node:path'
import { Readable, Transform } from 'node:stream'
import { pipeline } from 'node:stream/promises'
import { goesAhead } from '../refusable.ts'
import type { WebContents } from '../windows/web-contents.ts'
import { DownloadItem } from './download-item.ts'
import { net } from './net.ts'
import { defaultSession } from './session.ts'
import { headersToPassOn, headersToSend, requestDetails, tellFailure } from './web-request.ts'

/** Downloads for a window, through the same hooks as its page's own requests. */
export async function downloadUrl(contents: WebContents, url: string, headers: Record<string, string>): Promise<void> {
  const stop = new AbortController()
  const found = await follow([url], headers, stop.signal)
  if (!found) return

  const { reply, urls } = found
  const disposition = reply.headers.get('content-disposition') ?? ''
  const item = new DownloadItem(
    {
      urls,
      disposition,
      name: fileName(disposition) ?? (basename(new URL(reply.url || url).pathname) || 'download'),
      type: reply.headers.get('content-type')?.split(';')[0],
      size: Number(reply.headers.get('content-length') ?? 0),
    },
    () => stop.abort(),
  )
  if (!goesAhead(defaultSession, 'will-download', item, contents)) return stop.abort()
  item.choosePath()

  let received = 0
  const count = new Transform({
    transform(chunk: Buffer, _, pass) {
      item.advance((received += chunk.length))
      pass(null, chunk)
    },
  })
  const body = reply.body ? Readable.fromWeb(reply.body as never) : Readable.from([])
  const saved = pipeline(body, count, createWriteStream(item.getSavePath()))
  await saved.then(
    () => item.finish('completed'),
    () => item.finish('interrupted'),
  )
}

/** The answer at the end of all redirects; nothing when the application refuses one, or nobody answers. */
async function follow(urls: string[], headers: Record<string, string>, signal: AbortSignal) {
  const url = urls.at(-1) ?? ''
  const details = requestDetails({ url, method: 'GET', resourceType: 'other' })
  const sent = await headersToSend(details, headers)
  if (!sent) return undefined
  const reply = await net.fetch(url, { headers: sent, redirect: 'manual', signal }).catch(() => undefined)
  if (!reply) {
    tellFailure(details)
    return undefined
  }
  const received = Object.fromEntries([...reply.headers].map(([name, value]) => [name, [value]]))
  if (!(await headersToPassOn(details, reply.status, received))) return undefined
  if (reply.ok) return { reply, urls }
  const next = reply.headers.get('location')
  if (reply.status > 399 || !next || urls.length > MOST_REDIRECTS) return undefined
  return follow([...urls, new URL(next, url).href], headers, signal)
}

const MOST_REDIRECTS = 20

function fileName(disposition: string): string | undefined {
  const [, encoded] = /filename\*=UTF-8''([^;]+)/i.exec(disposition) ?? []
  const [, quoted] = /filename="?([^";]+)/i.exec(disposition) ?? []
  const name = encoded ? decodeURIComponent(encoded) : quoted
  return name && basename(name)
}
