import type { Breadcrumb, Event } from '@sentry/electron/main'
import { REDACTED, redactHeaders, redactObject, redactRelativeUrl, redactText, redactUrl } from './redaction.ts'

/** Removes secrets from what error monitoring sends, and folders that name the person: `home` is one of them. */
export function telemetryScrubbers(home = '') {
  const hidePaths = (text: string) =>
    (home.length > 1 ? text.replaceAll(home, HOME_MARK) : text)
      .replace(LOOPBACK_AUTH_RE, `http://127.0.0.1/signed-in?${REDACTED}`)
      .replace(HOME_PATH_RE, HOME_MARK)

  const hidePathsIn = (value: unknown): unknown => {
    if (typeof value === 'string') return hidePaths(value)
    if (Array.isArray(value)) return value.map(hidePathsIn)
    if (typeof value !== 'object' || value === null) return value
    return Object.fromEntries(
      Object.entries(value).map(([name, member]) => [scrubTelemetryString(name), hidePathsIn(member)]),
    )
  }

  const scrubTelemetryString = (text: string): string => redactText(hidePaths(text))

  /** A copy of a JSON-like value, with all its texts scrubbed. */
  const scrubTelemetryObject = (value: unknown): unknown => hidePathsIn(redactObject(value))

  const scrubSentryBreadcrumb = (breadcrumb: Breadcrumb): Breadcrumb => {
    const { message, data } = breadcrumb
    return {
      ...breadcrumb,
      ...(message !== undefined && { message: scrubTelemetryString(message) }),
      ...(data && { data: Object(scrubTelemetryObject(data)) }),
    }
  }

  /** Scrubs everything that is sent of an event, in place. */
  const scrubSentryEvent = <Sent extends Event>(event: Sent): Sent => {
    const { request, sdkProcessingMetadata: own } = event
    for (const [name, value] of Object.entries(event)) {
      if (!UNTOUCHED.has(name)) Object.assign(event, { [name]: scrubTelemetryObject(value) })
    }
    if (request) event.request = scrubRequest(request)
    const trace = own?.dynamicSamplingContext
    if (trace?.transaction) {
      const transaction = scrubTelemetryString(trace.transaction)
      event.sdkProcessingMetadata = { ...own, dynamicSamplingContext: { ...trace, transaction } }
    }
    return event
  }

  /** Cookies and the body aren't sent at all. */
  const scrubRequest = ({ method, url, headers, query_string: query }: NonNullable<Event['request']>) => ({
    method,
    ...(url && { url: scrubTelemetryString(redactUrl(url)) }),
    ...(headers && { headers: redactHeaders(headers) }),
    ...(query && { query_string: scrubTelemetryString(redactRelativeUrl(`?${new URLSearchParams(query)}`).slice(1)) }),
  })

  return { scrubTelemetryString, scrubTelemetryObject, scrubSentryBreadcrumb, scrubSentryEvent }
}

/** A release looks like an e-mail address at times. Of the client's own data only the trace's name is sent. */
const UNTOUCHED: ReadonlySet<string> = new Set(['release', 'sdkProcessingMetadata'])

const HOME_MARK = '<HOME>'
const HOME_PATH_RE = /\/(?:Users|home)\/[^/\s"'<>]+|[A-Za-z]:\\Users\\[^\\\s"'<>]+/g
/** Where a browser hands over its sign-in. */
const LOOPBACK_AUTH_RE = /https?:\/\/(?:127\.0\.0\.1|localhost):\d+\/signed-in[^\s"'<>]*/gi
