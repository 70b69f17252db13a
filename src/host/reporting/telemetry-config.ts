import { z } from '#core/zod.ts'
import { backendAddress } from '#src/backend/backend-address.ts'
import { fetchInSession } from '#src/lib/session-scope.ts'

const text = z.string().nullable().catch(null)
const telemetryConfig = z.object({
  posthogKey: text,
  posthogHost: z.string().catch(''),
  /** Under which the signed-in person is known there. */
  distinctId: text,
  environment: text,
})
export type TelemetryConfig = Readonly<z.output<typeof telemetryConfig>>

const NOTHING = telemetryConfig.parse({})

/** What the backend says of usage numbers. Without an answer there are none. */
export async function fetchTelemetryConfig(): Promise<TelemetryConfig> {
  try {
    const answer = await fetchInSession(backendAddress('/api/telemetry-config'), { credentials: 'include' })
    return answer.ok ? telemetryConfig.parse(await answer.json()) : NOTHING
  } catch {
    return NOTHING // offline, or a proxy's page
  }
}
