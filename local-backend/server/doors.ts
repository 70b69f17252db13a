import { createServer, type IncomingMessage, type ServerResponse } from 'node:http'
import { createSecureServer, type Http2ServerRequest, type Http2ServerResponse } from 'node:http2'
import type { AddressInfo, Server, Socket } from 'node:net'
import type { Certificate } from '../certificate.ts'
import type { Upgrade } from './sockets.ts'

export type Handler = (
  request: IncomingMessage | Http2ServerRequest,
  answer: ServerResponse | Http2ServerResponse,
) => void

type Answers = { readonly handle: Handler; readonly upgrade: Upgrade }

/**
 * Two doors to one handler: plain HTTP/1.1 for the application, HTTP/2 for an ordinary browser, which would otherwise
 * spend its six connections on six followed streams. Requests wait until there is a handler.
 */
export async function openDoors(certificate: Certificate, port: number, webPort: number) {
  let serve: (answers: Answers) => void = () => {}
  const ready = new Promise<Answers>(resolve => (serve = resolve))
  const handle: Handler = (request, answer) => void ready.then(answers => answers.handle(request, answer))
  // A conversation that can't begin ends by itself: unheard, its error would end the whole backend.
  const upgrade: Upgrade = (request, connection, head) =>
    void ready
      .then(answers => answers.upgrade(request, connection, head))
      .catch((error: unknown) => {
        console.error(`${request.url}:`, error)
        connection.destroy()
      })

  const plain = await open(createServer(handle).on('upgrade', upgrade), port)
  try {
    // Without the setting a browser with 150 open streams gets no further answer.
    const options = { ...certificate, allowHTTP1: true, settings: { maxConcurrentStreams: 1000 } }
    const secure = await open(createSecureServer(options, handle).on('upgrade', upgrade), webPort)
    return {
      url: `http://127.0.0.1:${plain.port}`,
      webUrl: `https://localhost:${secure.port}/web`,
      serve,
      stop: () => Promise.all([plain.stop(), secure.stop()]),
    }
  } catch (error) {
    await plain.stop()
    throw error
  }
}

async function open(server: Server, port: number) {
  const sockets = new Set<Socket>()
  server.on('connection', (socket: Socket) => {
    sockets.add(socket)
    socket.once('close', () => sockets.delete(socket))
  })
  await new Promise<void>((done, fail) => server.once('error', fail).listen(port, '127.0.0.1', done))
  const { port: taken } = server.address() as AddressInfo
  const stop = () =>
    new Promise<void>(done => {
      server.close(() => done())
      for (const socket of sockets) socket.destroy() // open polls would keep it alive
    })
  return { port: taken, stop }
}
