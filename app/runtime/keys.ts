import { powerMonitor, systemPreferences } from 'electron'
import { isHeld, parseBinding, type Binding } from './key-binding.ts'
import type { KeyHook } from './key-hook.ts'

const isMac = process.platform === 'darwin'

export type KeysStatus = {
  /** The system's key events can be heard. */
  readonly available: boolean
  readonly permitted: boolean
}

/** Keys that do something for as long as they are held, also while another application has the focus. */
export type HeldKeys = {
  /** Throws when the accelerator names no key that can be held. */
  hold(accelerator: string, handlers: Handlers): { dispose(): void }
  status(): Promise<KeysStatus>
  /** Asks the system for what watching keys needs. */
  askPermission(): void
}

type Handlers = { readonly down: () => void; readonly up: () => void }
type Watch = { readonly binding: Binding; readonly handlers: Handlers; held: boolean }

export function createKeys(loadHook: () => Promise<KeyHook | undefined>): HeldKeys {
  const watches = new Set<Watch>()
  const down = new Set<number>()
  let hook: KeyHook | undefined
  let stop: (() => void) | undefined

  /** The hook runs only while somebody watches a key. */
  async function align() {
    if (isWanted()) hook ??= await loadHook()
    // What was wanted may have changed while the hook was loading.
    if (!isWanted()) {
      stop?.()
      stop = undefined
    } else if (!hook) {
      console.warn('[harborloom] held keys need the global key-hook module')
    } else if (!stop) {
      down.clear()
      const stopHook = hook.start(hear)
      powerMonitor.on('lock-screen', letGo).on('suspend', letGo)
      stop = () => {
        stopHook()
        powerMonitor.off('lock-screen', letGo).off('suspend', letGo)
      }
    }
  }
  const isWanted = () => watches.size > 0 && isPermitted()

  function hear(code: number, isDown: boolean) {
    if (isDown) down.add(code)
    else down.delete(code)
    for (const watch of watches) {
      const held = isHeld(watch.binding, name => down.has(hook?.codes[name] ?? Number.NaN))
      if (held === watch.held) continue
      watch.held = held
      run(held ? watch.handlers.down : watch.handlers.up)
    }
  }

  /** Nobody reports a key that is released there: a microphone would stay open. */
  const letGo = () => [...down].forEach(code => hear(code, false))

  return {
    hold(accelerator, handlers) {
      const binding = parseBinding(accelerator, isMac)
      if (!binding) throw new Error(`"${accelerator}" names no key that can be held`)
      const watch = { binding, handlers, held: false }
      watches.add(watch)
      void align()
      return {
        dispose() {
          if (!watches.delete(watch)) return
          if (watch.held) run(handlers.up)
          void align()
        },
      }
    },
    async status() {
      hook ??= await loadHook()
      return { available: hook !== undefined, permitted: isPermitted() }
    },
    askPermission() {
      if (isMac) systemPreferences.isTrustedAccessibilityClient(true)
      void align()
    },
  }
}

const isPermitted = () => !isMac || systemPreferences.isTrustedAccessibilityClient(false)

function run(handler: () => void) {
  try {
    handler()
  } catch (error) {
    console.error("[harborloom] a held key's handler threw", error)
  }
}
