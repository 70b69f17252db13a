import type { UpdateChannel } from './update-notice.ts'

/** What a platform's updater tells while it works. */
export type UpdaterListener = {
  readonly downloading: (percent?: number) => void
  readonly upToDate: () => void
  readonly downloaded: (version: string, message?: string) => void
  readonly failed: (error: unknown) => void
}

/** Updates the application in the way of its platform. Both may throw. */
export type PlatformUpdater = {
  /** Looks for a newer version and downloads it. */
  readonly check: (channel: UpdateChannel) => void
  /** Quits the application and starts the downloaded version. */
  readonly install: () => void
}
