import { init, setUser } from '@sentry/electron/renderer'
import { onAnalyticsIdentity } from './analytics.ts'
import { scrubSentryBreadcrumb, scrubSentryEvent } from './scrub.ts'

/** The main process sends on what it gets from here. */
export function startSentry(): void {
  init({ beforeSend: scrubSentryEvent, beforeBreadcrumb: scrubSentryBreadcrumb })
  onAnalyticsIdentity(id => setUser(id === null ? null : { id }))
}
