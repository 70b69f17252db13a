import type { Stop } from '#live/live-transport.ts'

/** Speaks when the platform is online again, or when the page becomes visible. */
export interface OnlineDetector {
  subscribe(listener: () => void): Stop
  notifyOnline(): void
  isOnline(): boolean
  dispose(): void
}
