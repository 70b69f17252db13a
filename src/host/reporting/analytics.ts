import { createListeners, type Stop } from '#src/lib/listeners.ts'
import { createLatest } from '#src/lib/latest.ts'
import { setReportEnvironment } from './client-errors.ts'
import type { TelemetryConfig } from './telemetry-config.ts'

type AnalyticsClient = {
  identify(id: string): void
  reset(): void
  register(properties: Readonly<Record<string, string>>): void
}

const identities = createListeners<[id: string | null]>()
/** Loaded once for the page, with the first key. */
let client: Promise<AnalyticsClient> | undefined
let environment: string | undefined
let identity: string | null | undefined
const beginRun = createLatest()

/** Hears under which id the person is known in usage numbers; null when nobody is signed in. */
export function onAnalyticsIdentity(listener: (id: string | null) => void): Stop {
  if (identity !== undefined) listener(identity)
  return identities.add(listener)
}

/** Begins to count usage, or goes on for whoever is signed in now. */
export async function startAnalytics(signedIn: boolean, fetchConfig: () => Promise<TelemetryConfig>): Promise<void> {
  const isLatest = beginRun()
  const config = await fetchConfig().catch(() => undefined)
  if (config?.environment) {
    environment = config.environment
    setReportEnvironment(environment)
  }
  if (config?.posthogKey) client ??= loadClient(config.posthogKey, config.posthogHost)
  const loaded = await client?.catch(() => undefined)
  // Somebody else may have signed in or out meanwhile.
  if (!isLatest()) return

  identity = signedIn ? (config?.distinctId ?? null) : null
  if (identity === null) loaded?.reset()
  else loaded?.identify(identity)
  if (environment) loaded?.register({ environment })
  identities.tell(identity)
}

async function loadClient(key: string, host: string): Promise<AnalyticsClient> {
  const { startPosthog } = await import('./posthog.ts')
  return startPosthog(key, host)
}
