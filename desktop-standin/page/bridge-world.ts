import type { Wire } from './wire.ts'

/** What a page tells the main process: the first two for the application, the others for the stand-in. */
export type FromPage =
  | { kind: 'send'; channel: string; args: unknown[] }
  | ({ kind: 'invoke'; channel: string; args: unknown[] } & Call)
  | ({ kind: 'media'; kinds: string[] } & Call)
  | ({ kind: 'screen'; video: boolean; audio: boolean } & Call)
  | { kind: 'open'; url: string; frameName: string; disposition: 'foreground-tab' | 'new-window' }
  | { kind: 'context-menu'; params: object }
  | { kind: 'title'; title: string }
  | ({ kind: 'key' } & KeyPress)
  | { kind: 'blurred' | 'focused' | 'moved' }
type Call = { call: number }
/** The modifiers stand in the order of the alphabet. */
export type KeyPress = { code: string; modifiers: string[] }
type Question<Kind> = Omit<Extract<FromPage, { kind: Kind }>, 'call' | 'kind'>

export type ToPage =
  | { kind: 'answer'; call: number; value: unknown; failure?: string }
  | { kind: 'message'; channel: string; args: unknown[] }

type Listener = (...args: unknown[]) => void

/**
 * The world of a page in which the application's bridge script runs: `require('electron')` and `process`.
 * Runs as text, so it uses nothing from outside.
 */
export function bridgeWorld(
  { write, read }: Wire,
  post: (message: string) => void,
  expose: (name: string, value: unknown) => void,
) {
  const waiting = new Map<number, { resolve: (value: unknown) => void; reject: (error: Error) => void }>()
  const listeners = new Map<string, Listener[]>()
  let calls = 0

  const tell = (message: FromPage) => post(write(message))
  const ask = <Kind extends 'invoke' | 'media' | 'screen'>(kind: Kind, question: Question<Kind>) =>
    new Promise<unknown>((resolve, reject) => {
      const call = ++calls
      tell({ kind, call, ...question } as never) // throws before anyone waits when an argument can't be sent
      waiting.set(call, { resolve, reject })
    })

  const ipcRenderer = {
    invoke: (channel: string, ...args: unknown[]) => ask('invoke', { channel, args }),
    send: (channel: string, ...args: unknown[]) => tell({ kind: 'send', channel, args }),
    on(channel: string, listener: Listener) {
      listeners.set(channel, [...(listeners.get(channel) ?? []), listener])
      return ipcRenderer
    },
    removeListener(channel: string, listener: Listener) {
      const rest = (listeners.get(channel) ?? []).filter(other => other !== listener)
      listeners.set(channel, rest)
      return ipcRenderer
    },
    off: (channel: string, listener: Listener) => ipcRenderer.removeListener(channel, listener),
  }

  const named = (name: string, target: object): object =>
    new Proxy(target, {
      get(object, member) {
        if (member in object || typeof member === 'symbol' || member === '__esModule')
          return Reflect.get(object, member)
        throw new Error(`The desktop stand-in has no ${name}.${member}`)
      },
    })
  const electron = named('electron', {
    ipcRenderer: named('ipcRenderer', ipcRenderer),
    contextBridge: named('contextBridge', { exposeInMainWorld: expose }),
  })

  return {
    require(name: string) {
      if (name !== 'electron') throw new Error(`module not found: ${name}`)
      return electron
    },
    ask,
    tell,
    /** The main process calls this with what it sends. */
    receive(text: string) {
      const message = read(text) as ToPage
      if (message.kind === 'message') {
        for (const listener of listeners.get(message.channel) ?? []) listener({ sender: ipcRenderer }, ...message.args)
        return
      }
      const caller = waiting.get(message.call)
      waiting.delete(message.call)
      if (message.failure === undefined) caller?.resolve(message.value)
      else caller?.reject(new Error(message.failure))
    },
  }
}
