import { json, type Routes } from '../server/endpoint.ts'

/** Nothing leaves the machine: no monitoring is configured, and error reports are dropped. */
export const telemetryRoutes: Routes = {
  'GET /api/telemetry-config': () => json({ environment: 'development' }),
  'POST /api/client-errors': () => json({}),
}
