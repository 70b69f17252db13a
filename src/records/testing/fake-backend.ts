import { vi } from 'vitest'
import type { ModuleClient } from '#frontend/live/module-client.ts'
import type { LiveTransport } from '#live/live-transport.ts'

type Answer = (input: Record<string, unknown>) => unknown
type Listener = {
  readonly topic: string
  readonly hear: (item: unknown) => void
  readonly refuse: (error: Error) => void
}

/** Answers commands with the given functions, and publishes and refuses topics by hand. */
export function fakeBackend(answers: Record<string, Answer> = {}) {
  const listeners = new Set<Listener>()
  const reconnects = new Set<(since?: number) => void>()
  const call = vi.fn(async (name: string, input?: unknown) => {
    const answer = answers[name]
    if (!answer) throw new Error(`${name} isn't expected`)
    return answer(Object(input))
  })
  const client: ModuleClient = {
    call: async (name, input, { renew } = {}) => call(name, renew ? await renew() : input),
  }
  const transport: LiveTransport = {
    async subscribe(topic, hear, refuse = () => {}) {
      const listener = { topic, hear, refuse }
      listeners.add(listener)
      return () => void listeners.delete(listener)
    },
    onReconnect(listener) {
      reconnects.add(listener)
      return () => void reconnects.delete(listener)
    },
    reset() {},
  }
  const on = (topic: string) => [...listeners].filter(listener => listener.topic === topic)

  return {
    client,
    transport,
    answers,
    /** The names of the called commands. */
    called: () => call.mock.calls.map(([name]) => name),
    inputs: () => call.mock.calls.map(([, input]) => input),
    topics: () => [...listeners].map(({ topic }) => topic),
    publish(topic: string, event: string, payload: unknown) {
      for (const { hear } of on(topic)) hear({ topic, event, payload })
    },
    refuse(topic: string, code = 'FORBIDDEN') {
      for (const { refuse } of on(topic)) refuse(Object.assign(new Error('Refused'), { code }))
    },
    reconnect(since?: number) {
      for (const listener of reconnects) listener(since)
    },
  }
}

/** An answer that is given by hand. */
export function lateAnswer() {
  const { promise, resolve, reject } = deferred()
  return { answer: () => promise, resolve, reject }
}

function deferred() {
  let resolve: (value: unknown) => void = () => {}
  let reject: (error: unknown) => void = () => {}
  const promise = new Promise<unknown>((done, fail) => {
    resolve = done
    reject = fail
  })
  return { promise, resolve, reject }
}
