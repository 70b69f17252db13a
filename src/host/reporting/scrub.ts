import { telemetryScrubbers } from '../../../shells/backend/telemetry-scrubbers.ts'

/** A page doesn't know the person's home folder, and goes by how such paths look. */
export const { scrubTelemetryString, scrubTelemetryObject, scrubSentryBreadcrumb, scrubSentryEvent } =
  telemetryScrubbers()
