import { expect, onTestFinished, test } from 'vitest'
import { setBackendBase } from '#src/backend/backend-address.ts'
import { appLinkToRoute } from './app-link.ts'

test.each([
  ['quorvex://channels/s1/c.2', '/channels/s1/c.2'],
  ['quorvex://channels/s1/c2?thread=threads.t1', '/channels/s1/c2?thread=threads.t1'],
  ['quorvex://channels/s1/c2?thread=0b9c-4e', '/channels/s1/c2?thread=0b9c-4e'],
  ['quorvex://channels/s1/c2?thread=a/b', undefined],
  ['quorvex://channels/s1/c2/m3', undefined],
  ['quorvex://ann@channels/s1/c2', undefined],
  ['quorvex://settings/plan', undefined],
  ['https://channels/s1/c2', undefined],
  ['https://backend.example/web/channels/s1/c2?message=m3', '/channels/s1/c2?message=m3'],
  [
    'https://backend.example/web/channels/dms/d1?thread=threads.t1&message=m3',
    '/channels/dms/d1?thread=threads.t1&message=m3',
  ],
  ['https://backend.example/web/settings/s1/c2', undefined],
  ['https://backend.example/channels/s1/c2', undefined],
  ['https://elsewhere.example/web/channels/s1/c2', undefined],
  ['', undefined],
])('the link %s leads to %s', (link, route) => {
  setBackendBase('https://backend.example')
  onTestFinished(() => setBackendBase(''))
  expect(appLinkToRoute(link)).toBe(route)
})
