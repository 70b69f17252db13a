import { once } from 'node:events'
import { onTestFinished, vi } from 'vitest'
import { WebSocket } from 'ws'

type Message = { readonly type: string; readonly [field: string]: unknown }

/** Somebody who joins a conversation, and what they hear there. */
export async function joinSocket(url: string, path: string, { token }: { readonly token: string }) {
  const socket = new WebSocket(url.replace('http', 'ws') + path, { headers: { authorization: `Bearer ${token}` } })
  const heard: Message[] = []
  const closed = once(socket, 'close').then(([code]) => Number(code))
  socket.on('message', (data: Buffer) => heard.push(JSON.parse(data.toString())))
  onTestFinished(() => socket.terminate())
  await once(socket, 'open')
  return {
    heard,
    closed,
    say: (type: string, fields: object = {}) => socket.send(JSON.stringify({ type, ...fields })),
    /** The newest message of a type, once it has come. */
    hear: (type: string) =>
      vi.waitFor(() => {
        const message = heard.findLast(known => known.type === type)
        if (!message) throw new Error(`Heard no ${type}`)
        return message
      }),
    leave: () => socket.close(),
  }
}
