import { homedir } from 'node:os'
import { telemetryScrubbers } from '../../shells/backend/telemetry-scrubbers.ts'

export const { scrubTelemetryString, scrubTelemetryObject, scrubSentryBreadcrumb, scrubSentryEvent } =
  telemetryScrubbers(homedir())
