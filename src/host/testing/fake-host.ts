import { afterEach, vi } from 'vitest'
import type { Answer, Host } from '#bridge/host.ts'

type Channel = Parameters<Host['on']>[0]
type Listener = Parameters<Host['on']>[1]

afterEach(() => {
  globalThis.quorvex = undefined
})

/** Puts a main process around the page that a test speaks for. Calls without an answer give null. */
export function fakeHost(answers: Readonly<Record<string, (input: unknown) => unknown>> = {}) {
  const listeners: Record<Channel, Set<Listener>> = { store: new Set(), event: new Set() }
  const call = vi.fn(async (path: string, input?: unknown): Promise<Answer> => {
    return { ok: true, value: (await answers[path]?.(input)) ?? null }
  })
  globalThis.quorvex = {
    backend: 'http://127.0.0.1:9',
    call,
    on(channel, listener) {
      listeners[channel].add(listener)
      return () => void listeners[channel].delete(listener)
    },
  }
  return {
    call,
    /** What was asked of one procedure. */
    asked: (path: string) => call.mock.calls.filter(([asked]) => asked === path).map(([, input]) => input),
    tell: (channel: Channel, name: string, value: unknown) => {
      for (const listener of listeners[channel]) listener(name, value)
    },
    listening: () => listeners.store.size + listeners.event.size,
  }
}
