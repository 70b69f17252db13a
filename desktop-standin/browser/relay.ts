import { createHash, X509Certificate } from 'node:crypto'
import { type IncomingHttpHeaders, type IncomingMessage, type OutgoingHttpHeaders, request as ask } from 'node:http'
import { constants, createSecureServer, type Http2ServerRequest, type Http2ServerResponse } from 'node:http2'
import type { AddressInfo } from 'node:net'
import { Readable } from 'node:stream'
import { certificate } from '../../local-backend/certificate.ts'
import { fromPage, policyForPage, SERVED } from '../addresses.ts'
import { handled } from '../session/protocol.ts'
import {
  headersToPassOn,
  headersToSend,
  requestDetails,
  tellCompletion,
  tellFailure,
  type RequestDetails,
} from '../session/web-request.ts'
import { isLocal, tunnel } from './tunnel.ts'

const POLICY = 'content-security-policy'

/** A page that is empty, for a window that has to exist before its page may load. */
export const EMPTY_PAGE = `${SERVED}/standin-empty`

/** Starts the browser's proxy, through which all its requests reach the application. Gives the flags that lead to it. */
export async function startRelay(): Promise<string[]> {
  const { key, cert } = await certificate()
  const options = { key, cert, allowHTTP1: true, settings: { maxConcurrentStreams: 1000 } }
  const server = createSecureServer(options, (request, answer) => {
    pass(request, answer).catch((error: unknown) => {
      console.error(error)
      cut(answer)
    })
  })
  server.on('connect', tunnel)
  await new Promise<void>(done => server.listen(0, '127.0.0.1', done))
  server.unref()
  const publicKey = new X509Certificate(cert).publicKey.export({ type: 'spki', format: 'der' })
  return [
    `--proxy-server=https://127.0.0.1:${(server.address() as AddressInfo).port}`,
    '--proxy-bypass-list=<-loopback>',
    `--ignore-certificate-errors-spki-list=${createHash('sha256').update(publicKey).digest('base64')}`,
  ]
}

async function pass(request: Http2ServerRequest, answer: Http2ServerResponse) {
  const { method } = request
  const headers = endToEnd(request.headers)
  const url = new URL(`http://${request.headers[':authority']}${request.headers[':path']}`)
  if (url.href.startsWith(EMPTY_PAGE)) {
    return void answer.writeHead(200, { 'content-type': 'text/html' }).end('<link rel="icon" href="data:,">')
  }
  // Only a browser wants one, not the application's windows.
  if (url.href === `${SERVED}/favicon.ico`) return void answer.writeHead(204).end()
  const asked = fromPage(url.href)
  if (asked !== url.href) return serve(answer, new Request(asked, { method, headers }))
  if (!isLocal(url.hostname)) return void answer.writeHead(502).end()

  const details = describe(url.href, method, headers)
  const sent = await headersToSend(details, headers)
  if (!sent) return cut(answer)
  const onward = ask(url, { method, headers: sent }, reply => void passOn(reply, answer, details))
  onward.on('error', () => {
    tellFailure(details)
    cut(answer)
  })
  answer.on('close', () => onward.destroy())
  request.pipe(onward)
}

async function passOn(reply: IncomingMessage, answer: Http2ServerResponse, details: RequestDetails) {
  const { statusCode = 502 } = reply
  const headers = await headersToPassOn(details, statusCode, asLists(reply.headers))
  if (!headers) {
    reply.destroy()
    return void answer.writeHead(502).end() // after a dropped connection the browser may ask again
  }
  answer.writeHead(statusCode, endToEnd(headers))
  reply
    .on('error', () => cut(answer))
    .on('end', () => tellCompletion(details, statusCode))
    .pipe(answer)
}

/** The application answers for its own pages. */
async function serve(answer: Http2ServerResponse, request: Request) {
  const reply = await handled(request)
  if (!reply) return cut(answer)
  const policy = reply.headers.get(POLICY)
  if (policy) reply.headers.set(POLICY, policyForPage(policy))
  answer.writeHead(reply.status, endToEnd(Object.fromEntries(reply.headers)))
  if (!reply.body) return void answer.end()
  Readable.fromWeb(reply.body as never)
    .on('error', () => cut(answer))
    .pipe(answer)
}

function describe(url: string, method: string, headers: Record<string, string>): RequestDetails {
  const { origin, referer } = headers
  const resourceType = KINDS[headers['sec-fetch-dest'] ?? ''] ?? 'other'
  const asker = fromPage(referer ?? (origin ? `${origin}/` : ''))
  return requestDetails({ url, method, asker, resourceType, initiatorOrigin: origin && fromPage(origin) })
}

const KINDS: Record<string, RequestDetails['resourceType']> = {
  document: 'mainFrame',
  iframe: 'subFrame',
  style: 'stylesheet',
  script: 'script',
  image: 'image',
  font: 'font',
  audio: 'media',
  video: 'media',
  empty: 'xhr',
}

/** Plain destroy() would make a cut answer look complete. */
const cut = (answer: Http2ServerResponse) => answer.stream.close(constants.NGHTTP2_INTERNAL_ERROR)

const hop = /^(:.*|connection|keep-alive|proxy-connection|transfer-encoding|upgrade|te|http2-settings)$/i
const endToEnd = (headers: IncomingHttpHeaders | OutgoingHttpHeaders) =>
  Object.fromEntries(Object.entries(headers).filter(([name]) => !hop.test(name))) as Record<string, string>
const asLists = (headers: IncomingHttpHeaders) =>
  Object.fromEntries(Object.entries(headers).map(([name, value]) => [name, [value ?? ''].flat()]))
