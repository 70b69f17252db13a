import type { UpdateChannel } from './update-notice.ts'

/** What a platform's updater tells while it works. */
export type UpdaterListener = {
  readonly downloading: (percent?: number) => void
  readonly upToDate: () => void
  readonly downloaded: (version: string, message?: string) => void
  readonly failed: (error: unknown) => void
}

/** Updates the application in the way of its platform. */
export type PlatformUpdater = {
  /** Looks for a newer version, which is then downloaded. */
  readonly check: (channel: UpdateChannel) => Promise<void>
  /** Quits the application and starts the downloaded version. May throw. */
  readonly install: () => void
}
