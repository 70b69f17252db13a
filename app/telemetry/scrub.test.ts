import { homedir } from 'node:os'
import type { Event } from '@sentry/electron/main'
import { expect, test } from 'vitest'
import { scrubSentryEvent, scrubTelemetryObject, scrubTelemetryString } from './scrub.ts'

const M = '[REDACTED]'
const token = `ghp_${'a'.repeat(20)}`

test.each([
  [`at ${homedir()}/app/main.cjs:1`, 'at <HOME>/app/main.cjs:1'],
  ['"/Users/Ann Lee/x" /home/ann/x', '"<HOME> Lee/x" <HOME>/x'],
  ['C:\\Users\\ann\\x', '<HOME>\\x'],
  ['to http://localhost:5123/signed-in?token=abc&app=1#x now', `to http://127.0.0.1/signed-in?${M} now`],
  [`${token} of ann@example.com`, `${M} of ${M}`],
])('%j is sent as %j', (text, sent) => {
  expect(scrubTelemetryString(text)).toBe(sent)
  expect(scrubTelemetryObject({ [text]: [text, 1] })).toEqual({ [sent]: [sent, 1] })
})

test('nothing of an event is sent as it came', () => {
  const secret = `${token} in /home/ann/x`
  const event: Event = {
    release: 'app@1.0.0-beta.rc',
    timestamp: 1.5,
    message: secret,
    logentry: { message: secret },
    transaction: secret,
    tags: { secret, where: secret },
    contexts: { trace: { trace_id: 'a', span_id: 'b', data: { url: 'https://a.test/?code=1' } } },
    exception: {
      values: [{ type: 'Error', value: secret, stacktrace: { frames: [{ filename: '/home/ann/x', lineno: 3 }] } }],
    },
    breadcrumbs: [{ message: secret, data: { token } }],
    request: {
      url: 'https://ann:pw@a.test/?state=1',
      query_string: 'state=1&page=2',
      headers: { Cookie: 'a=b', Accept: '*/*' },
      cookies: { a: 'b' },
      data: 'a=b',
    },
    sdkProcessingMetadata: { dynamicSamplingContext: { trace_id: 'a', public_key: 'k', transaction: secret } },
  }
  const sent = `${M} in <HOME>/x`
  expect(scrubSentryEvent(event)).toEqual({
    release: 'app@1.0.0-beta.rc',
    timestamp: 1.5,
    message: sent,
    logentry: { message: sent },
    transaction: sent,
    tags: { secret: M, where: sent },
    contexts: { trace: { trace_id: 'a', span_id: 'b', data: { url: `https://a.test/?code=${M}` } } },
    exception: {
      values: [{ type: 'Error', value: sent, stacktrace: { frames: [{ filename: '<HOME>/x', lineno: 3 }] } }],
    },
    breadcrumbs: [{ message: sent, data: { token: M } }],
    request: {
      url: `https://${M}@a.test/?state=${M}`,
      query_string: `state=${M}&page=2`,
      headers: { Cookie: M, Accept: '*/*' },
    },
    sdkProcessingMetadata: { dynamicSamplingContext: { trace_id: 'a', public_key: 'k', transaction: sent } },
  })
})
