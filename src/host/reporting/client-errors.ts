import { backendAddress } from '#src/backend/backend-address.ts'
import type { Stop } from '#src/lib/listeners.ts'
import { fetchInSession } from '#src/lib/session-scope.ts'
import { scrubTelemetryString } from './scrub.ts'

const REPEAT_AFTER_MS = 30_000
const MAX_KNOWN = 64
const MAX_LINE_CHARS = 190
const MAX_FRAME_CHARS = 1800
const FRAME_LINES = 8

type Surface = 'desktop' | 'web'
type ReportOptions = { readonly surface?: Surface; readonly culprit?: string; readonly level?: string }

/** When each error was last reported, oldest error first. */
const reported = new Map<string, number>()
let environment = 'web'

/** Names the environment in reports, as soon as the backend has said which one it is. */
export const setReportEnvironment = (name: string): void => void (environment = name)

export const clientSurface = (): Surface => (/quorvex|harborloom/i.test(navigator.userAgent) ? 'desktop' : 'web')

/** Tells the backend of an error. The same one is told again only after a while. */
export function reportClientError(
  error: Error | string,
  { surface = clientSurface(), culprit = '', level = 'error' }: ReportOptions = {},
): void {
  const parts = clientErrorParts(error, culprit)
  // Browsers say so of harmless layouts.
  if (/ResizeObserver loop/i.test(parts.title) || !isNews([surface, parts.culprit, parts.title].join(':'))) return
  const release = surface === 'desktop' && environment === 'web' ? 'desktop' : environment
  fetchInSession(backendAddress('/api/client-errors'), {
    method: 'POST',
    headers: { 'content-type': 'application/json' },
    body: JSON.stringify({ ...parts, surface, level, release }),
    credentials: 'include',
    keepalive: true, // the error may end the page
  }).catch(() => {}) // offline
}

/** What is told of an error, without secrets. */
export function clientErrorParts(error: Error | string, culprit: string) {
  const title = titleOf(error)
  const lines = typeof error === 'string' ? [] : (error.stack ?? '').split('\n').map(line => line.trim())
  const stack = lines.filter(Boolean)
  const place = culprit.trim() ? culprit : (stack[1] ?? stack[0] ?? (location.pathname || 'client'))
  // Scrubbed before they are cut: half a secret isn't recognised.
  return {
    title: scrubTelemetryString(title).slice(0, MAX_LINE_CHARS),
    culprit: scrubTelemetryString(place).slice(0, MAX_LINE_CHARS),
    frame: scrubTelemetryString(stack.slice(0, FRAME_LINES).join('\n') || title).slice(0, MAX_FRAME_CHARS),
  }
}

const titleOf = (error: Error | string) =>
  typeof error === 'string' ? error.trim() || 'Unhandled client error' : error.message.trim() || error.name

/** Reports what nobody has caught. */
export function installErrorHooks(): Stop {
  const hearError = ({ error, message, filename, lineno, colno }: ErrorEvent) =>
    reportClientError(error instanceof Error ? error : message || 'Unhandled client error', {
      culprit: filename && [filename, lineno, colno].join(':'),
    })
  const hearRejection = ({ reason }: PromiseRejectionEvent) =>
    reportClientError(reason instanceof Error ? reason : String(reason ?? 'Unhandled promise rejection'), {
      culprit: 'unhandledrejection',
    })
  window.addEventListener('error', hearError)
  window.addEventListener('unhandledrejection', hearRejection)
  return () => {
    window.removeEventListener('error', hearError)
    window.removeEventListener('unhandledrejection', hearRejection)
  }
}

function isNews(key: string): boolean {
  const now = Date.now()
  if (now - (reported.get(key) ?? -Infinity) < REPEAT_AFTER_MS) return false
  reported.set(key, now)
  const [oldest] = reported.keys()
  if (reported.size > MAX_KNOWN && oldest !== undefined) reported.delete(oldest)
  return true
}
