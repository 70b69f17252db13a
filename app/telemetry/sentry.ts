import type { ErrorEvent, EventHint } from '@sentry/electron/main'
import { app } from 'electron'
import { forwardDesktopError, forwardThrownError } from './report-error.ts'
import { scrubSentryBreadcrumb, scrubSentryEvent } from './scrub.ts'

/** Starts error monitoring. Its client is large, so it is loaded only where the backend names a project. */
export async function startSentry(dsn: string, environment: string | undefined): Promise<void> {
  const { init, IPCMode } = await import('@sentry/electron/main')
  init({
    dsn,
    environment: environment ?? (app.isPackaged ? 'production' : 'development'),
    release: `quorvex@${app.getVersion()}`,
    ipcMode: IPCMode.Classic,
    tracesSampleRate: 1,
    traceLifecycle: 'static', // a trace that is sent piece by piece passes none of these hooks
    enableRuntimeChannelInjection: false, // it watches the libraries of servers
    // A picture of the memory after a crash can't be scrubbed.
    integrations: defaults => defaults.filter(({ name }) => name !== 'SentryMinidump'),
    beforeSend,
    beforeSendTransaction: scrubSentryEvent,
    beforeBreadcrumb: scrubSentryBreadcrumb,
  })
}

/** The backend hears of everything that the error monitoring does. */
function beforeSend(event: ErrorEvent, { originalException }: EventHint): ErrorEvent {
  const scrubbed = scrubSentryEvent(event)
  const culprit = culpritOf(scrubbed)
  if (originalException instanceof Error) {
    forwardThrownError(originalException, culprit)
  } else if (!isOwnRejection(scrubbed)) {
    const message = scrubbed.message || scrubbed.exception?.values?.[0]?.value || 'Desktop Sentry event'
    forwardDesktopError(message, culprit, message, scrubbed.level === 'warning' ? 'warning' : 'error')
  }
  return scrubbed
}

/** The backend has heard of it when it happened: without a stack nothing else shows that the two are one. */
const isOwnRejection = ({ exception }: ErrorEvent): boolean =>
  exception?.values?.[0]?.mechanism?.type === 'auto.node.onunhandledrejection'

function culpritOf({ exception, transaction }: ErrorEvent): string {
  const thrown = exception?.values?.[0]
  const { filename, lineno } = thrown?.stacktrace?.frames?.at(-1) ?? {}
  if (filename) return lineno ? `${filename}:${lineno}` : filename
  return transaction || thrown?.type || 'sentry:desktop'
}
