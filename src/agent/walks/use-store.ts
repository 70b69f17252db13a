import { useSyncExternalStore } from 'react'
import type { ValueStore } from '#src/lib/value-store.ts'

export const useStore = <Value>({ subscribe, get }: ValueStore<Value>): Value => useSyncExternalStore(subscribe, get)
