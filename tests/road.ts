import { once } from 'node:events'
import { createServer as createWebServer } from 'node:http'
import { type AddressInfo, connect, createServer, type Socket } from 'node:net'
import { pipeline } from 'node:stream'

/**
 * The road from one person's application to the backend, which can be blocked. A browser's own offline switch comes too
 * late for requests that are already on their way through its processes.
 */
export async function buildRoad(backend: string) {
  const { port } = new URL(backend)
  const travellers = new Set<Socket>()
  const toBackend = (near: Socket) => void pipeline(near, connect(Number(port)), near, () => {})
  const nowhere = (near: Socket) => void near.destroy()
  const toHotel = (near: Socket) => void hotel.emit('connection', near)
  let lead = toBackend

  const road = createServer(near => {
    travellers.add(near)
    near.on('error', () => {}).once('close', () => travellers.delete(near))
    lead(near)
  })
  await once(road.listen(0, '127.0.0.1'), 'listening')
  const leadTo = (goal: typeof lead) => {
    lead = goal
    for (const traveller of travellers) traveller.destroy()
  }

  return {
    url: `http://127.0.0.1:${(road.address() as AddressInfo).port}`,
    /** As in a tunnel. */
    cut: async () => leadTo(nowhere),
    /** As a hotel does until the guest has signed in. */
    leadAstray: async () => leadTo(toHotel),
    mend: async () => leadTo(toBackend),
    stop() {
      leadTo(nowhere)
      road.close()
    },
  }
}

const hotel = createWebServer((request, answer) => {
  const headers = request.headers['access-control-request-headers'] ?? ''
  answer.writeHead(200, { 'access-control-allow-origin': '*', 'access-control-allow-headers': headers })
  answer.end('<h1>Welcome to the hotel</h1>')
})
