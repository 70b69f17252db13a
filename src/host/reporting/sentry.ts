import { init } from '@sentry/electron/renderer'
import { telemetryScrubbers } from '../../../shells/backend/telemetry-scrubbers.ts'

const { scrubSentryEvent, scrubSentryBreadcrumb } = telemetryScrubbers()

/** The main process sends on what it gets from here. */
export const startSentry = () => init({ beforeSend: scrubSentryEvent, beforeBreadcrumb: scrubSentryBreadcrumb })
