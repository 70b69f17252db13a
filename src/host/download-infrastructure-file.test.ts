import { expect, test } from 'vitest'
import { fakeHost } from './testing/fake-host.ts'
import { downloadInfrastructureFile } from './download-infrastructure-file.ts'

const input = {
  provider: 'cloudflare-images',
  nodeId: 'n',
  imageId: 'i',
  expectedFingerprint: 'f',
  groupId: 'g',
} as const

test.each([
  ['Error invoking remote method: The selected image is missing.', 'The selected image is missing.'],
  [
    'Error invoking remote method: Sign in again before downloading this file.',
    'Couldn’t download this file. Refresh the files and try again.',
  ],
])('%j reaches the person as %j', async (failure, sentence) => {
  const cause = new Error(failure)
  fakeHost().call.mockRejectedValueOnce(cause)
  await expect(downloadInfrastructureFile(input)).rejects.toThrow(new Error(sentence, { cause }))
})

test('a download that is called off is cancelled once, and one that was never wanted isn’t begun', async () => {
  let end = (_error: Error) => {}
  const { asked } = fakeHost({
    'infrastructure.download': () => new Promise((_, reject) => (end = reject)),
    'infrastructure.cancelDownload': () => end(new Error('Error: Download cancelled.')),
  })
  const controller = new AbortController()
  const { signal } = controller
  const done = downloadInfrastructureFile(input, { signal })
  controller.abort()
  await expect(done).rejects.toThrow('Download cancelled.')
  expect(asked('infrastructure.cancelDownload')).toEqual([input])

  await expect(downloadInfrastructureFile(input, { signal })).rejects.toBe(signal.reason)
  expect(asked('infrastructure.download')).toHaveLength(1)
})
