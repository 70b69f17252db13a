import { once } from 'node:events'
import { createServer, type IncomingHttpHeaders, type ServerResponse } from 'node:http'
import { vi } from 'vitest'

type Asked = { readonly path: string; readonly offset: string; readonly live: boolean }
type Poll = { readonly path: string; readonly from: number; readonly answer: ServerResponse }

/** A backend with streams only. An offset is the number of items before it. */
export async function streamServer() {
  const streams = new Map<string, unknown[]>()
  const refusals: number[] = []
  const polls = new Set<Poll>()
  const asked: Asked[] = []
  let headers: IncomingHttpHeaders = {}

  const answerFrom = (path: string, from: number, answer: ServerResponse, closed = false) => {
    const items = streams.get(path) ?? []
    answer.setHeader('stream-next-offset', String(items.length))
    answer.setHeader('stream-up-to-date', 'true')
    if (closed) answer.setHeader('stream-closed', 'true')
    answer.end(JSON.stringify(items.slice(from)))
  }

  const server = createServer((request, answer) => {
    const { pathname: path, searchParams } = new URL(request.url ?? '', 'http://localhost')
    const offset = searchParams.get('offset') ?? ''
    const live = searchParams.get('live') === 'long-poll'
    asked.push({ path, offset, live })
    headers = request.headers

    const status = refusals.shift()
    if (status === 0) return void request.socket.destroy()
    if (status) return void answer.writeHead(status).end()
    const from = Math.max(0, Number(offset))
    const poll = { path, from, answer }
    if (!live || from < (streams.get(path)?.length ?? 0)) return answerFrom(path, from, answer)
    polls.add(poll)
    answer.once('close', () => polls.delete(poll))
  })
  await once(server.listen(0, '127.0.0.1'), 'listening')
  const address = server.address()
  const port = typeof address === 'object' && address ? address.port : 0

  const release = (path: string, end: (poll: Poll) => void) => {
    for (const poll of polls) {
      if (poll.path !== path) continue
      polls.delete(poll)
      end(poll)
    }
  }

  return {
    url: `http://127.0.0.1:${port}`,
    asked,
    headers: () => headers,
    /** The paths that somebody waits at. */
    followed: () => Array.from(polls, poll => poll.path),
    publish(path: string, ...items: unknown[]) {
      streams.set(path, [...(streams.get(path) ?? []), ...items])
      release(path, ({ from, answer }) => answerFrom(path, from, answer))
    },
    /** The next requests get these answers; 0 cuts the connection. */
    refuseNext: (...statuses: number[]) => void refusals.push(...statuses),
    /** Answers whoever waits; 0 cuts the connection. */
    refusePolls: (path: string, status: number) =>
      release(path, ({ answer }) => (status ? answer.writeHead(status).end() : answer.destroy())),
    close: (path: string) => release(path, ({ from, answer }) => answerFrom(path, from, answer, true)),
    stop() {
      server.close()
      server.closeAllConnections()
    },
  }
}

/** Lets requests come and go, and every wait pass at once, until the condition holds. */
export async function until(holds: () => boolean): Promise<void> {
  for (let turn = 0; !holds(); turn += 1) {
    if (turn === 2000) throw new Error(`Never came true: ${String(holds)}`)
    await vi.advanceTimersByTimeAsync(100)
    await new Promise(resolve => setImmediate(resolve))
  }
}
