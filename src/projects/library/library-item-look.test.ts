import { expect, test } from 'vitest'
import type { Output } from '#modules/output/data.ts'
import { libraryItemLook, librarySizeText } from './library-item-look.ts'

test.each([
  [999, '999 B'],
  [1_000, '1.0 KB'],
  [1_500, '1.5 KB'],
  [12_000, '12 KB'],
  [999_600, '1.0 MB'],
  [2_500_000, '2.5 MB'],
])('%i bytes are %s', (bytes, text) => expect(librarySizeText(bytes)).toBe(text))

const made = '2026-03-04T12:00:00Z'
const output = { title: 'Plan', version: 3, size: 12_000, createdAt: made, updatedAt: '2026-05-03T12:00:00Z' }

test.each([
  [{ kind: 'doc' }, 'Doc · v3 · 12 KB · 12:00 PM'],
  [{ kind: 'doc', version: 1 }, 'Doc · 12 KB · 12:00 PM'],
  [{ kind: 'file' }, 'File · 12 KB · Mar 4'],
  [{ kind: 'link', url: 'https://tide.example:8080/x' }, 'tide.example:8080 · Mar 4'],
])('%j is told as "%s"', (change, detail) => {
  const look = libraryItemLook({ ...output, ...change } as Output, new Date('2026-05-03T15:00:00Z'), 'UTC')
  expect(look.detail.replaceAll('\u202f', ' ')).toBe(detail)
})
