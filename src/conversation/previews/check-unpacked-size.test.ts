import { expect, test } from 'vitest'
import { checkUnpackedSize } from './check-unpacked-size.ts'
import { makeZip } from './testing/make-zip.ts'

test('refuses a small file that would fill the memory', async () => {
  const part = ' '.repeat(8 * 1024 * 1024)
  const filesOf = (count: number) => Object.fromEntries(Array.from({ length: count }, (_, index) => [`${index}`, part]))
  await expect(checkUnpackedSize(await makeZip(filesOf(17)))).rejects.toThrow('unpacks to more than 128 MB')
  await checkUnpackedSize(await makeZip(filesOf(2)))
  await checkUnpackedSize(new Uint8Array(100))
})
