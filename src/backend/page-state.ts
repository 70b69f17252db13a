import { useCallback, useSyncExternalStore } from 'react'

const yes = () => true

export const useOnline = (): boolean => useSyncExternalStore(followOnline, () => navigator.onLine, yes)

export const useDocumentVisible = (): boolean =>
  useSyncExternalStore(followVisibility, () => document.visibilityState === 'visible', yes)

export function useMediaQuery(query: string): boolean {
  const follow = useCallback((listener: () => void) => listenTo(matchMedia(query), 'change', listener), [query])
  return useSyncExternalStore(
    follow,
    () => matchMedia(query).matches,
    () => false,
  )
}

function followOnline(listener: () => void) {
  const stops = ['online', 'offline'].map(event => listenTo(window, event, listener))
  return () => {
    for (const stop of stops) stop()
  }
}

const followVisibility = (listener: () => void) => listenTo(document, 'visibilitychange', listener)

function listenTo(target: EventTarget, event: string, listener: () => void) {
  target.addEventListener(event, listener)
  return () => target.removeEventListener(event, listener)
}
