import { useCallback, useSyncExternalStore } from 'react'
import type { z } from '#core/zod.ts'
import type { Stop } from '#src/lib/listeners.ts'
import { valueStore } from '#src/lib/value-store.ts'
import { settingsSchema, type Settings } from '#bridge/settings.ts'
import { shellStateSchema, type ShellState } from '#bridge/shell-state.ts'
import { bridge } from './bridge.ts'

type HostStores = { readonly settings: Settings; readonly shell: ShellState }
type StoreName = keyof HostStores

/** Hears the value of a store of the main process, now and whenever it changes. */
export function watchHostStore(name: StoreName, onValue: (value: unknown) => void, onFail = () => {}): Stop {
  let isActive = true
  let isTold = false
  const stopListening = globalThis.quorvex?.on('store', (changed, value) => {
    if (changed !== name || !isActive) return
    isTold = true
    onValue(value)
  })
  void bridge.app.getStore(name).then(answer => {
    if (!answer.ok) onFail()
    else if (isActive && !isTold) onValue(answer.value) // what was told meanwhile is newer
  }, onFail)
  return () => {
    isActive = false
    stopListening?.()
  }
}

/** Replaces the whole value. */
export const setHostStore = (name: StoreName, value: unknown) => bridge.app.setStore({ name, value })

/** The store's value, once it is known, and the function that replaces it. */
export function useHostStore<Name extends StoreName>(name: Name) {
  const { subscribe, get } = followed[name]
  const set = useCallback((value: HostStores[Name]) => setHostStore(name, value), [name])
  return [useSyncExternalStore(subscribe, get), set] as const
}

const followed: { readonly [Name in StoreName]: ReturnType<typeof followStore<HostStores[Name]>> } = {
  settings: followStore('settings', settingsSchema),
  shell: followStore('shell', shellStateSchema),
}

/** Watches while anybody follows, and shows the next one what was known last. */
function followStore<Value>(name: StoreName, schema: z.ZodType<Value>) {
  const last = valueStore<Value | undefined>(undefined)
  let followers = 0
  let stop: Stop | undefined

  return {
    get: last.get,
    subscribe: (listener: () => void): Stop => {
      followers++
      const unsubscribe = last.subscribe(listener)
      stop ??= watchHostStore(name, value => last.set(schema.safeParse(value).data ?? last.get()))
      return () => {
        unsubscribe()
        followers--
        if (followers > 0) return
        stop?.()
        stop = undefined
      }
    },
  }
}
