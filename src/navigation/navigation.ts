import { useSyncExternalStore } from 'react'
import type { Stop } from '#live/live-transport.ts'

/** The path of what the page shows. It stands in the address, so that it survives a reload. */
export const usePathname = (): string => useSyncExternalStore(subscribe, read)

export function navigateTo(path: string): void {
  location.hash = path
}

const read = () => location.hash.slice(1).split('?', 1)[0] || '/'

function subscribe(listener: () => void): Stop {
  window.addEventListener('hashchange', listener)
  return () => window.removeEventListener('hashchange', listener)
}
