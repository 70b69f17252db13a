import { z } from '#core/zod.ts'
import { randomId } from '#core/random-id.ts'
import type { Stop } from '#src/lib/listeners.ts'

/** `wakeup`: a write was stored for the window that leads. `settled`: that window is done with one. */
const writeMessage = z.union([
  z.object({ type: z.literal('wakeup') }),
  z.object({ type: z.literal('settled'), requestId: z.string(), ok: z.literal(true), value: z.unknown() }),
  z.object({
    type: z.literal('settled'),
    requestId: z.string(),
    ok: z.literal(false),
    message: z.string(),
    code: z.string(),
  }),
])
export type WriteMessage = z.infer<typeof writeMessage>
export type Outcome = Extract<WriteMessage, { type: 'settled' }>

export type WriteChannel = { readonly post: (message: WriteMessage) => void; readonly close: Stop }

/** Joins the windows that share the stored writes of a module. */
export function openWriteChannel(module: string, receive: (message: WriteMessage) => void): WriteChannel {
  const sender = randomId()
  const channel = new BroadcastChannel(`offline-executor-sync:${module}`)
  let isOpen = true
  channel.onmessage = ({ data }: MessageEvent<unknown>) => {
    const message = writeMessage.safeParse(data).data
    if (message) receive(message)
  }
  return {
    post(message) {
      if (isOpen) channel.postMessage({ ...message, sender })
    },
    close() {
      isOpen = false
      channel.close()
    },
  }
}
