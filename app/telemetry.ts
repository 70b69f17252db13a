import { join } from 'node:path'
import { format } from 'node:util'
import { app, net } from 'electron'
import { z } from '#core/zod.ts'
import { HOME } from './backend.ts'
import { openJsonFile } from './runtime/json-file.ts'
import { forwardThrownError } from './telemetry/report-error.ts'
import { startSentry } from './telemetry/sentry.ts'

/** The backend's settings for all of telemetry. What the pages read of them is kept too. */
const TelemetryConfig = z.looseObject({ sentryDsn: z.string().optional(), environment: z.string().optional() })
type TelemetryConfig = z.output<typeof TelemetryConfig>

/** Reports errors from here on. What the backend said at the last start holds until the next one. */
export function startTelemetry(): void {
  installMainCrashForwarding()
  const cache = openJsonFile(join(app.getPath('userData'), 'telemetry'))
  const cached = TelemetryConfig.safeParse(cache.get('config')).data
  monitor(cached)
  void app.whenReady().then(async () => {
    const config = await fetchConfig()
    if (!config) return
    if (!cached) monitor(config)
    try {
      cache.set('config', config)
    } catch {
      // the disk is full: the next start has to wait for the answer again
    }
  })
}

/** An error that nobody caught is reported; the application goes on. */
function installMainCrashForwarding(): void {
  process.on('uncaughtException', error => forwardUncaught('uncaughtException', error))
  process.on('unhandledRejection', reason => forwardUncaught('unhandledRejection', reason ?? 'Unhandled rejection'))
}

/** Anything can be thrown, and a failure in here would end the application. */
function forwardUncaught(event: string, thrown: unknown): void {
  console.error(`[harborloom] ${event}:`, thrown)
  forwardThrownError(thrown instanceof Error ? thrown : format('%s', thrown ?? ''), `desktop main:${event}`)
}

function monitor({ sentryDsn, environment }: TelemetryConfig = {}): void {
  if (sentryDsn) void startSentry(sentryDsn, environment)
}

async function fetchConfig(): Promise<TelemetryConfig | undefined> {
  try {
    const answer = await net.fetch(`${HOME}/api/telemetry-config`, { headers: { accept: 'application/json' } })
    if (!answer.ok) return undefined
    const body: unknown = await answer.json()
    return TelemetryConfig.safeParse(Wrapped.safeParse(body).data?.data ?? body).data
  } catch {
    return undefined // offline
  }
}

const Wrapped = z.object({ data: z.unknown() })
