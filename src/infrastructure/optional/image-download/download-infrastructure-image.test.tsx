import { afterEach, expect, test, vi } from 'vitest'
import { imageTransferMessages } from '#src/lib/infrastructure-image-transfer.ts'
import { downloadInfrastructureImage } from './download-infrastructure-image.ts'

const image = {
  provider: 'cloudflare-images',
  nodeId: 'images',
  imageId: 'birds/grey heron',
  expectedFingerprint: 'b2'.repeat(32),
} as const
const NAME = 'image-0123456789abcdef.png'
const MIB = 1_048_576

const saved: string[] = []
const fetched = vi.fn<typeof fetch>()

function download(answer: () => Response | Promise<Response>, signal = new AbortController().signal) {
  vi.stubGlobal(
    'fetch',
    fetched.mockImplementation(async () => answer()),
  )
  vi.spyOn(HTMLAnchorElement.prototype, 'click').mockImplementation(function click(this: HTMLAnchorElement) {
    saved.push(this.download)
  })
  return downloadInfrastructureImage('p1', image, 'https://backend.example/', signal)
}

const answered = (headers: Readonly<Record<string, string>> = {}, body: BodyInit | null = 'bytes') =>
  new Response(body, {
    headers: {
      'content-disposition': `attachment; filename="${NAME}"`,
      'content-type': 'application/octet-stream',
      'content-length': '5',
      ...headers,
    },
  })

afterEach(() => {
  saved.length = 0
  vi.unstubAllGlobals()
  vi.restoreAllMocks()
})

test('saves the image under the name that the backend gives it', async () => {
  expect(await download(() => answered())).toBe('started')
  expect(saved).toEqual([NAME])
  expect(fetched).toHaveBeenCalledWith(
    `https://backend.example/api/infrastructure/files?provider=cloudflare-images&nodeId=images&imageId=birds%2Fgrey+heron&expectedFingerprint=${image.expectedFingerprint}&groupId=p1`,
    expect.objectContaining({ credentials: 'include', redirect: 'error' }),
  )
  await download(() => answered({ 'content-length': String(MIB) }, new Uint8Array(MIB)))
  expect(saved).toEqual([NAME, NAME])
})

const named = (name: string) => answered({ 'content-disposition': `attachment; filename="${name}"` })
const failed = (headers = {}) => new Response(null, { status: 409, headers })

test.each<[string, () => Response, keyof typeof imageTransferMessages]>([
  ['nothing in it', () => answered({ 'content-length': '0' }), 'unsupported'],
  ['too much in it', () => answered({ 'content-length': String(MIB + 1) }), 'unsupported'],
  ['a strange length', () => answered({ 'content-length': '+5' }), 'unsupported'],
  ['another type', () => answered({ 'content-type': 'application/octet-stream; charset=utf-8' }), 'unsupported'],
  ['a name in capitals', () => named('image-0123456789ABCDEF.png'), 'unsupported'],
  ['a path for a name', () => named('../image-0123456789abcdef.png'), 'unsupported'],
  ['another kind of file', () => named('image-0123456789abcdef.jpeg'), 'unsupported'],
  ['less than was announced', () => answered({ 'content-length': '6' }), 'partial'],
  ['more than anybody may send', () => answered({}, new Uint8Array(MIB + 1)), 'partial'],
  ['a refusal with its reason', () => failed({ 'x-infrastructure-transfer-error': 'stale' }), 'stale'],
  ['a refusal without one', () => failed(), 'network-failure'],
])('saves nothing of an answer with %s', async (_, answer, kind) => {
  await expect(download(answer)).rejects.toThrow(imageTransferMessages[kind])
  expect(saved).toEqual([])
})

test('saves nothing once the person has cancelled', async () => {
  const caller = new AbortController()
  const done = download(() => {
    caller.abort()
    return answered()
  }, caller.signal)
  await expect(done).rejects.toThrow('Download cancelled.')
  const unreachable = download(() => Promise.reject(new TypeError('Failed to fetch')))
  await expect(unreachable).rejects.toThrow('The image could not be downloaded. Try again.')
  expect(saved).toEqual([])
})
