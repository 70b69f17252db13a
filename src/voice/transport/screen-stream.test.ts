import { expect, test, vi } from 'vitest'
import { pickScreenStream } from './screen-stream.ts'

vi.mock('#src/host/platform.ts', () => ({ isWindows: true }))

test('who closes the picker on Windows has refused, and nothing has failed', async () => {
  vi.stubGlobal('getDisplayMediaSource', vi.fn())
  const getDisplayMedia = async () => Promise.reject(new DOMException('Error starting capture', 'AbortError'))
  vi.stubGlobal('navigator', { mediaDevices: { getDisplayMedia } })
  await expect(pickScreenStream()).rejects.toMatchObject({ name: 'NotAllowedError' })
  vi.unstubAllGlobals()
})
