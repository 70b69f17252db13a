import { renameSync } from 'node:fs'
import { afterEach, expect, test, vi } from 'vitest'
import { rename } from './rename.ts'

vi.mock('node:fs', () => ({ renameSync: vi.fn() }))
afterEach(() => vi.unstubAllGlobals())

test.each([
  ['win32', 'EBUSY', 3],
  ['win32', 'ENOENT', 1],
  ['linux', 'EPERM', 1],
])('on %s, %s is tried %i times', (platform, code, times) => {
  vi.stubGlobal('process', { platform })
  const refuse = () => {
    throw Object.assign(new Error(code), { code })
  }
  const renames = vi.mocked(renameSync).mockReset().mockImplementationOnce(refuse).mockImplementationOnce(refuse)
  if (times === 1) expect(() => rename('a', 'b')).toThrow(code)
  else rename('a', 'b')
  expect(renames).toHaveBeenCalledTimes(times)
})
