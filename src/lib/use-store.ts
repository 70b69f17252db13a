import { useSyncExternalStore } from 'react'
import type { ValueStore } from './value-store.ts'

/** The store's value as it is now. */
export const useStore = <Value>({ subscribe, get }: Omit<ValueStore<Value>, 'set'>): Value =>
  useSyncExternalStore(subscribe, get)
