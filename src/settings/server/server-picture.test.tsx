import { expect, test, vi } from 'vitest'
import { uploadServerPicture } from './server-picture.ts'

const canvas = document.createElement('canvas')
const notes = '\xff\xe1\0\x1eExif\0\0GPS! Davis, ANIM, acTL'
const photo = atob(canvas.toDataURL('image/jpeg').split(',')[1] ?? '').replace(/^../s, `$&${notes}`)
const moving = atob('R0lGODlhAQABAAAAACH5BAEKAAEALAAAAAABAAEAAAICTAEAOw==')

test.each([
  ['a photo', photo, 'pier.jpg', 'image/jpeg'],
  ['a photo that is called otherwise', photo, 'pier.png', 'image/png'],
  ['a picture that moves', moving, 'wave.gif', 'image/gif'],
])('%s doesn’t tell strangers where it was taken', async (_, content, name, type) => {
  const send = vi.spyOn(XMLHttpRequest.prototype, 'send').mockImplementation(() => {})
  const file = new File([Uint8Array.from(content, letter => letter.charCodeAt(0))], name, { type })
  void uploadServerPicture('s1', file)
  await expect.poll(() => send.mock.lastCall?.[0]).toMatchObject({ name, type })
  const sent = await new Response(send.mock.lastCall?.[0] as File).text()
  expect(sent).not.toContain('GPS')
  expect(sent === (await file.text())).toBe(content === moving)
})
