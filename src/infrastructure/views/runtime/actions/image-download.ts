import { z } from '#core/zod.ts'
import { infrastructureTransferDownloadInput } from '#src/lib/infrastructure-image-transfer.ts'
import { IMAGE_LOOKUP } from '../../format/action-issues.ts'
import { cancellable, lookedUpItem } from './looked-up-item.ts'
import type { OpenView, Pressed } from './open-view.ts'
import { readAs } from './read-as.ts'

const downloadInput = z.strictObject({ imageId: z.string(), expectedFingerprint: z.string() })
const image = z.object({ imageId: z.string(), fingerprint: z.string() })
const downloadRequest = infrastructureTransferDownloadInput.omit({ groupId: true })

/** Saves the image that a person has looked up. */
export async function downloadImage(open: OpenView, pressed: Pressed): Promise<void> {
  if (pressed.byAgent) throw new Error('A person must start this image download directly.')
  const { onDownload } = open.host().gateway
  const baseline = lookedUpItem(open, pressed, IMAGE_LOOKUP)
  if (!onDownload || !baseline) throw new Error('Look up the selected image before downloading it.')
  const found = readAs(image, baseline.data)
  const { imageId, expectedFingerprint } = readAs(downloadInput, pressed.input)
  if (imageId !== found.imageId || expectedFingerprint !== found.fingerprint) {
    throw new Error('The image selection changed. Look it up again.')
  }
  await cancellable(open, baseline, async (signal, isCurrent) => {
    const { nodeId } = pressed.source
    const request = { provider: 'cloudflare-images', nodeId, imageId, expectedFingerprint }
    const outcome = await onDownload(readAs(downloadRequest, request), signal)
    if (signal.aborted || !isCurrent()) throw new Error('Download cancelled.')
    const text =
      outcome === 'saved'
        ? 'Image download completed.'
        : 'Image download started. Check the saved file in your browser.'
    open.state.change({ notice: { text, isError: false } })
  })
}
