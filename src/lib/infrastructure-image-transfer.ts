import { z } from '#core/zod.ts'

const MAX_ID_UNITS = 2048
const MAX_ID_CHARACTERS = 1024

/** The id of an image as its provider keeps it; it may be a path of the person's own. */
export const CloudflareImageId = z
  .string()
  .refine(isImageId, 'Use the exact image ID, including its custom path, without a URL or dot segments.')

export const infrastructureTransferDownloadInput = z.strictObject({
  provider: z.literal('cloudflare-images'),
  nodeId: z.string().min(1).max(160),
  imageId: CloudflareImageId,
  expectedFingerprint: z.string().regex(/^[\da-f]{64}$/),
  groupId: z.string().min(1).max(100),
})

export type InfrastructureTransferDownload = z.output<typeof infrastructureTransferDownloadInput>

/** What a person reads for each kind of failure that the backend names. */
export const imageTransferMessages = {
  denied: 'This connection cannot read the selected image.',
  missing: 'The selected image is missing.',
  'rate-limited': 'Cloudflare is limiting image downloads. Try later.',
  redirected: 'The image request redirected and was refused.',
  unsupported: 'Cloudflare did not return a supported image response.',
  'too-large': 'This image exceeds the 1 MiB download limit.',
  partial: 'The image transfer was incomplete. No file was returned.',
  cancelled: 'Download cancelled.',
  'network-failure': 'The image could not be downloaded. Try again.',
  stale: 'The selected image changed. Look it up again before downloading.',
} as const

export type ImageTransferFailure = keyof typeof imageTransferMessages

export const isImageTransferFailure = (kind: unknown): kind is ImageTransferFailure =>
  typeof kind === 'string' && Object.hasOwn(imageTransferMessages, kind)

function isImageId(id: string): boolean {
  if (id.length === 0 || id.length > MAX_ID_UNITS || !id.isWellFormed()) return false
  const characters = Array.from(id)
  return (
    characters.length <= MAX_ID_CHARACTERS &&
    !characters.some(character => character < ' ' || character === '\u007F' || character === '\\') &&
    !id.split('/').some(segment => segment === '.' || segment === '..') &&
    !/^[a-z][a-z\d+.-]*:\/\//i.test(id)
  )
}
