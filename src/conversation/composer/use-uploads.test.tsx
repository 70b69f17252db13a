import { afterEach, expect, test, vi } from 'vitest'
import { defaultToaster } from '#kit/overlays/toast/toaster.ts'
import { render } from '#src/lib/testing/render.tsx'
import { type Uploads, useUploads } from './use-uploads.ts'

let me = 0
vi.mock(import('#src/backend/backend.ts'), async original => ({
  ...(await original()),
  currentProfileId: () => `person ${me}`,
}))

afterEach(() => {
  me++ // who has no files yet
  defaultToaster.dismiss()
})

/** The uploads of a place, whose files arrive when the test says so. */
function openTray() {
  const sent = new Map<string, { arrive(): void; fail(): void; signal: AbortSignal; progress(sent: number): void }>()
  let uploads: Uploads | undefined
  const uploader = (file: File, progress: (sent: number) => void, signal: AbortSignal) =>
    new Promise<string>((resolve, reject) => {
      const arrive = () => resolve(`key/${file.name}`)
      const fail = () => reject(new Error('Too many uploads.'))
      signal.addEventListener('abort', fail)
      sent.set(file.name, { arrive, fail, signal, progress })
    })
  function Composer({ place }: { readonly place: string }) {
    uploads = useUploads(uploader, place)
    return null
  }
  const { rerender, unmount } = render(<Composer place="a" />)
  const now = () => {
    if (!uploads) throw new Error('Nothing was drawn.')
    return uploads
  }
  return { sent, now, unmount, open: (place: string) => rerender(<Composer place={place} />) }
}
const files = (count: number, prefix = 'f') =>
  Array.from({ length: count }, (_, index) => new File(['x'], `${prefix}${index}`))
const states = (uploads: Uploads) => uploads.pending.map(({ state }) => state).join(' ')
const toasts = () => defaultToaster.toasts().map(({ title }) => title)

test('a message takes ten files, not counting those that failed', async () => {
  const { sent, now } = openTray()
  now().attach(files(12))
  await expect.poll(() => now().pending.length).toBe(10)
  expect(toasts()).toEqual(['Up to 10 files per message'])
  for (const name of ['f0', 'f1', 'f2']) sent.get(name)?.fail()
  await expect.poll(() => states(now())).toMatch(/^error error error uploading/)
  now().attach(files(3, 'g'))
  await expect.poll(() => now().pending.length).toBe(13)
  now().retry(now().pending[0]?.id ?? '')
  expect([now().pending[0]?.state, toasts().length]).toEqual(['error', 2])
})

test('a file that is too large is never sent', async () => {
  const { sent, now } = openTray()
  now().attach([new File([new Uint8Array(26_214_401)], 'film')])
  await expect.poll(() => now().pending[0]).toMatchObject({ state: 'error', error: 'Over the 25 MB limit' })
  expect(sent.size).toBe(0)
})

test('a file is followed until it has arrived, and can be tried again', async () => {
  const { sent, now } = openTray()
  now().attach(files(1))
  sent.get('f0')?.progress(0.5)
  await expect.poll(() => now().pending[0]?.progress).toBe(0.5)
  sent.get('f0')?.fail()
  await expect.poll(() => now().pending[0]?.error).toBe('Too many uploads.')
  now().retry(now().pending[0]?.id ?? '')
  await expect.poll(() => now().uploading).toBe(true)
  expect(now().pending[0]).toMatchObject({ progress: 0, error: undefined })
  sent.get('f0')?.arrive()
  await expect.poll(() => now().ready.map(({ key }) => key)).toEqual(['key/f0'])
})

test('each place has its own files, also after a look at another screen; a dropped one ends without an error', async () => {
  const { sent, now, open, unmount } = openTray()
  now().attach(files(2))
  await expect.poll(() => now().pending.length).toBe(2)
  now().drop(now().pending[0]?.id ?? '')
  await expect.poll(() => states(now())).toBe('uploading')
  expect([sent.get('f0')?.signal.aborted, sent.get('f1')?.signal.aborted]).toEqual([true, false])
  open('b')
  expect(now().pending).toEqual([])
  unmount()
  expect(openTray().now().pending.length).toBe(1)
})

test('a picture has a preview and its size', async () => {
  const canvas = new OffscreenCanvas(30, 20)
  canvas.getContext('2d')
  const picture = await canvas.convertToBlob()
  const { now } = openTray()
  now().attach([new File([picture], 'a.png', { type: 'image/png' })])
  await expect
    .poll(() => now().pending[0])
    .toMatchObject({ width: 30, height: 20, preview: expect.stringMatching(/^blob:/) })
})

test('files keep their order over a start, whichever arrived first', async () => {
  const { sent, now } = openTray()
  now().attach(files(3))
  for (const [count, name] of ['f2', 'f0', 'f1'].entries()) {
    sent.get(name)?.arrive()
    await expect.poll(() => now().ready.length).toBe(count + 1)
  }
  const stored = now().ready.map(({ id }) => localStorage.getItem(`file:${id}`) ?? '')
  me++
  for (const text of stored.toReversed()) {
    const { id, ...file } = JSON.parse(text)
    const newValue = JSON.stringify({ ...file, id: `${id} again`, person: `person ${me}` })
    window.dispatchEvent(new StorageEvent('storage', { key: `file:${id} again`, newValue }))
  }
  expect(
    openTray()
      .now()
      .pending.map(({ file }) => file.name),
  ).toEqual(['f0', 'f1', 'f2'])
})

test('files are there after a start, and one that hadn’t arrived says so', () => {
  for (const key of ['k1/plan.txt', '']) {
    const file = { key, name: 'plan.txt', type: 'text/plain', size: 8 }
    const newValue = JSON.stringify({ id: `file ${key}`, person: `person ${me}`, channelId: 'a', file })
    window.dispatchEvent(new StorageEvent('storage', { key: `file:${key}`, newValue }))
  }
  expect(openTray().now().pending).toMatchObject([
    { key: 'k1/plan.txt', state: 'done', file: { name: 'plan.txt', size: 8 } },
    { state: 'error', error: 'Attach it again' },
  ])
})
