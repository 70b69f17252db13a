import { mkdtempSync, rmSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterAll, expect, test } from 'vitest'
import { readBundledRenderer } from './shipped-pages.ts'

const folder = mkdtempSync(join(tmpdir(), 'shipped-pages-'))
afterAll(() => rmSync(folder, { recursive: true }))

test.each([
  ['{"id":"0a1b2c3d","shellApi":1,"builtAt":"2026-01-01"}', { id: '0a1b2c3d', builtAt: '2026-01-01' }],
  ['{"id":"0a1b2c3d","shellApi":1}', { id: '0a1b2c3d' }],
  ['{"id":"0a1b2c3d","shellApi":2}', undefined],
  ['{"id":"../x","shellApi":1}', undefined],
  ['{"id":', undefined],
])('%s', (text, pages) => {
  const file = join(folder, 'renderer-meta.json')
  writeFileSync(file, text)
  expect(readBundledRenderer(file)).toEqual(pages)
})

test('a build that doesn’t say', () => {
  expect(readBundledRenderer(join(folder, 'missing.json'))).toBeUndefined()
})
