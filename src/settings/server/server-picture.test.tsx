import { expect, test, vi } from 'vitest'
import { uploadServerPicture } from './server-picture.ts'

test('a photo doesn’t tell strangers where it was taken', async () => {
  const send = vi.spyOn(XMLHttpRequest.prototype, 'send').mockImplementation(() => {})
  const canvas = document.createElement('canvas')
  const [start, rest] = atob(canvas.toDataURL('image/jpeg').split(',')[1] ?? '').split(/(?<=^..)/s)
  const bytes = Uint8Array.from(`${start}\xff\xe1\0\x0cExif\0\0GPS!${rest}`, letter => letter.charCodeAt(0))
  void uploadServerPicture('s1', new File([bytes], 'pier.jpg', { type: 'image/jpeg' }))
  await expect.poll(() => send.mock.lastCall?.[0]).toBeInstanceOf(File)
  expect(await new Response(send.mock.lastCall?.[0] as File).text()).not.toContain('GPS')
})
