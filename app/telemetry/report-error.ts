import { app, net } from 'electron'
import { HOME } from '../backend.ts'
import { scrubTelemetryString } from './scrub.ts'

const MAIN_ERROR_COOLDOWN_MS = 30_000
const FRAME_LINES = 8

export type ReportLevel = 'error' | 'warning'

/** When each error was last reported. */
const reportedMainErrors = new Map<string, number>()

/** Tells the backend of an error. The same one is told again only after a while. */
export function forwardDesktopError(title: string, culprit: string, frame: string, level: ReportLevel = 'error'): void {
  const report = {
    title: scrubTelemetryString(title).slice(0, 190),
    culprit: scrubTelemetryString(culprit).slice(0, 190),
    surface: 'desktop',
    level,
    release: `quorvex@${app.getVersion()}`,
    frame: scrubTelemetryString(frame).slice(0, 1_800),
  }
  if (!isNews(`${report.culprit}:${report.title}`) || !app.isReady()) return
  net
    .fetch(`${HOME}/api/client-errors`, {
      method: 'POST',
      headers: { 'content-type': 'application/json' },
      body: JSON.stringify(report),
    })
    .catch(() => {}) // offline
}

/** Reports what was thrown, with its first stack lines and the place where it happened. */
export function forwardThrownError(error: Error | string, culprit: string): void {
  const isText = typeof error === 'string'
  const title = (isText ? error.trim() : error.message.trim() || error.name) || 'Desktop main error'
  const lines = isText
    ? []
    : (error.stack ?? '')
        .split('\n')
        .map(line => line.trim())
        .filter(Boolean)
  forwardDesktopError(title, lines[1] ?? culprit, lines.slice(0, FRAME_LINES).join('\n') || title)
}

function isNews(key: string): boolean {
  const now = performance.now()
  for (const [reported, time] of reportedMainErrors) {
    if (now - time >= MAIN_ERROR_COOLDOWN_MS) reportedMainErrors.delete(reported)
  }
  if (reportedMainErrors.has(key)) return false
  reportedMainErrors.set(key, now)
  return true
}
