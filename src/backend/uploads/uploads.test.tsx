import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { setBackendBase } from '../backend-address.ts'
import { uploadAddress } from './upload-address.ts'
import { uploadFile } from './upload-file.ts'

const BACKEND = 'https://backend.example'
function fakeRequest() {
  const request = {
    upload: {} as { onprogress?: (event: object) => void },
    open: vi.fn(),
    setRequestHeader: vi.fn(),
    send: vi.fn(),
    status: 0,
    responseText: '',
    onload: () => {},
    onabort: () => {},
    abort: () => request.onabort(),
    answer(status: number, body: unknown) {
      Object.assign(request, { status, responseText: typeof body === 'string' ? body : JSON.stringify(body) })
      request.onload()
    },
  }
  return request
}
/** The latest request; the test answers it. */
let sent: ReturnType<typeof fakeRequest>

beforeEach(() => {
  setBackendBase(BACKEND)
  vi.stubGlobal('XMLHttpRequest', function () {
    return (sent = fakeRequest())
  })
})
afterEach(() => {
  setBackendBase('')
  vi.unstubAllGlobals()
})

const file = new File(['12'], 'a b#1.png')

test('half a character in a key spoils no screen', () => {
  expect(uploadAddress('\ud800')).toBe(`${BACKEND}/api/uploads/%EF%BF%BD`)
})

test('a file goes to its place, and its stored name is as it was', async () => {
  const onProgress = vi.fn()
  const stored = uploadFile(file, onProgress, undefined, { placeId: 'server:s1' })
  expect(sent.open).toHaveBeenCalledWith('POST', `${BACKEND}/api/uploads?name=a%20b%231.png&placeId=server%3As1`)
  expect(sent.setRequestHeader).toHaveBeenCalledWith('content-type', 'application/octet-stream')
  sent.upload.onprogress?.({ lengthComputable: true, loaded: 1, total: 4 })
  sent.upload.onprogress?.({ lengthComputable: false, loaded: 2, total: 0 })
  sent.answer(201, { key: 'k1' })
  expect(await stored).toBe('k1/a b#1.png')
  expect(onProgress.mock.calls).toEqual([[0.25]])
})

test.each([
  [413, {}, 'Files can be up to 25 MB'],
  [429, { error: 'Slowly!' }, 'Slowly!'],
  [429, '<html>', 'Too many uploads. Wait a minute, then try again.'],
  [500, { error: 'Trace' }, 'Upload failed'],
  [200, '<html>', 'Upload failed'],
])('the answer %i %j is told as "%s"', async (status, body, message) => {
  const stored = uploadFile(file, () => {}, undefined, { placeId: '' })
  expect(sent.open.mock.lastCall?.[1]).not.toContain('placeId')
  sent.answer(status, body)
  await expect(stored).rejects.toThrow(message)
})

test('an upload can be cancelled, also before it begins', async () => {
  const controller = new AbortController()
  const stored = uploadFile(file, () => {}, controller.signal)
  controller.abort()
  await expect(stored).rejects.toThrow('Cancelled')
  await expect(uploadFile(file, () => {}, controller.signal)).rejects.toThrow('Cancelled')
  expect(sent.send).not.toHaveBeenCalled()
})

test.each([
  ['', undefined, ''],
  ['HTTPS://x.example/a', 'placeId=p', 'HTTPS://x.example/a'],
  ['blob:x', undefined, 'blob:x'],
  ['/logo.png', 'placeId=p', '/logo.png'],
  ['/api/uploads/k/a.png', 'placeId=p', `${BACKEND}/api/uploads/k/a.png?placeId=p`],
  ['/api/uploads/k/a.png?x=1', 'placeId=p', `${BACKEND}/api/uploads/k/a.png?x=1`],
  ['k/a b.png', undefined, `${BACKEND}/api/uploads/k%2Fa%20b.png`],
  ['k/a.png?x=1', 'placeId=p', `${BACKEND}/api/uploads/k%2Fa.png?x=1`],
  ['k/what?.png', 'placeId=p', `${BACKEND}/api/uploads/k%2Fwhat%3F.png?placeId=p`],
])('the upload %j with %j lies at %s', (value, query, address) => expect(uploadAddress(value, query)).toBe(address))
