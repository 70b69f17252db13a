import { powerMonitor } from 'electron'
import { z } from '#core/zod.ts'
import type { HeldKeys } from './keys.ts'
import { defineRouter, procedureBuilder } from './procedure.ts'
import { pickScreen, screenAccess } from './screen-picker.ts'
import type { OpenStores } from './stores.ts'
import { WINDOWS, type Windows } from './windows.ts'

type Services = {
  readonly windows: Pick<Windows, 'open'>
  readonly stores: OpenStores
  readonly storeNames: readonly string[]
  readonly keys: HeldKeys
}

/** What every application on this runtime offers its pages. */
export function appRouter({ windows, stores, storeNames, keys }: Services) {
  const procedure = procedureBuilder().trust('window:main')
  const storeName = z.enum(storeNames)

  return defineRouter({
    openWindow: procedure
      .input(z.object({ name: z.enum(WINDOWS), query: z.record(z.string(), z.string()).optional() }))
      .handler(({ input: { name, query } }) => windows.open(name, { query })),
    getStore: procedure.input(storeName).handler(({ input }) => stores.get(input)),
    setStore: procedure
      .input(z.object({ name: storeName, value: z.unknown() }))
      .handler(({ input }) => stores.set(input.name, input.value)),
    keysStatus: procedure.handler(() => keys.status()),
    askKeyPermission: procedure.handler(() => keys.askPermission()),
    screenAccess: procedure.handler(screenAccess),
    idleMs: procedure.handler(() => powerMonitor.getSystemIdleTime() * 1000),
    pickScreen: procedure.handler(async () => {
      const picked = await pickScreen()
      if (picked.status !== 'picked') return picked
      const { id, name } = picked.source
      return { status: picked.status, id, name }
    }),
  })
}
