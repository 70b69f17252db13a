import { constants, type Http2ServerRequest, type Http2ServerResponse } from 'node:http2'
import { connect } from 'node:net'
import { fromPage } from '../addresses.ts'
import { headersToSend, requestDetails } from '../session/web-request.ts'

/** No test reaches the internet. */
export const isLocal = (host: string) => host === '127.0.0.1' || host === 'localhost'

/** A WebSocket: reads its handshake, lets the application change the headers, then only passes bytes on. */
export function tunnel(request: Http2ServerRequest, answer: Http2ServerResponse): void {
  const { stream } = request
  const authority = String(request.headers[':authority'])
  const [host = '', port] = authority.split(':')
  if (!isLocal(host)) return void answer.writeHead(502).end()

  const onward = connect(Number(port), host, () => answer.writeHead(200))
  const cut = () => stream.close(constants.NGHTTP2_INTERNAL_ERROR)
  onward.on('error', () => (answer.headersSent ? cut() : answer.writeHead(502).end()))
  onward.on('close', () => answer.headersSent && stream.destroy())
  stream.on('error', () => onward.destroy()).on('close', () => onward.destroy())

  let data = Buffer.alloc(0)
  const read = (chunk: Buffer) => {
    data = Buffer.concat([data, chunk])
    const end = data.indexOf('\r\n\r\n')
    if (end < 0) return
    stream.off('data', read).pause()
    void changed(authority, data.subarray(0, end).toString('latin1')).then(handshake => {
      if (handshake === undefined) return cut()
      onward.write(handshake, 'latin1')
      onward.write(data.subarray(end + 4))
      stream.pipe(onward).pipe(stream)
    })
  }
  stream.on('data', read)
}

async function changed(authority: string, handshake: string): Promise<string | undefined> {
  const [first = '', ...lines] = handshake.split('\r\n')
  const headers: Record<string, string> = Object.fromEntries(lines.map(line => line.split(/:\s*(.*)/s).slice(0, 2)))
  const initiatorOrigin = fromPage(headers.Origin ?? '')
  const details = requestDetails({
    url: `ws://${authority}${first.split(' ')[1]}`,
    method: 'GET',
    asker: `${initiatorOrigin}/`,
    initiatorOrigin,
    resourceType: 'webSocket',
  })
  const sent = await headersToSend(details, headers)
  return sent && [first, ...Object.entries(sent).map(([name, value]) => `${name}: ${value}`), '', ''].join('\r\n')
}
