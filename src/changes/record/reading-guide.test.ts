import { expect, test } from 'vitest'
import { aChange } from '../testing/a-change.ts'
import { toLandedRecord } from './landed-record.ts'
import { buildReadingGuide, directoryChapterTitle } from './reading-guide.ts'

const fileAt = (path: string) => ({ path, additions: 1, deletions: 0, patch: '@@ -1 +1 @@\n+a' })
const guideOf = (change: Parameters<typeof aChange>[0]) => buildReadingGuide(toLandedRecord(aChange(change)))
const chaptersOf = (change: Parameters<typeof aChange>[0]) =>
  guideOf(change).chapters.map(({ indexLabel, title, files }) => [indexLabel, title, ...files.map(({ path }) => path)])

test('a written guide gives each file to the chapter with its path, or else to the first with its name', () => {
  const chapter = (title: string, ...files: string[]) => ({ title, prose: 'It data.ts changes.', files })
  const chapters = [chapter('One', 'src/a/index.ts'), chapter('Two', 'src/b/index.ts'), chapter('Three')]
  const guide = { whatLanded: ['Photos sync'], worthKnowing: [], chapters }
  const files = ['src/b/index.ts', 'src/a/index.ts', 'lib/a.ts', 'lib/index.ts'].map(fileAt)
  const findings = [{ severity: 'low' as const, summary: 'Slow' }]
  expect(chaptersOf({ guide, files, findings })).toEqual([
    ['01 / 04', 'One', 'src/a/index.ts', 'lib/a.ts', 'lib/index.ts'],
    ['02 / 04', 'Two', 'src/b/index.ts'],
    ['03 / 04', 'Three'],
    ['04 / 04', 'Findings'],
  ])
})

test('without headings, chapters follow the directories', () => {
  const files = ['src/cache/a.ts', 'tests/a.ts', 'main.ts'].map(fileAt)
  expect(chaptersOf({ files })).toEqual([
    ['01 / 03', 'Update src/cache', 'src/cache/a.ts'],
    ['02 / 03', 'Tests and verification', 'tests/a.ts'],
    ['03 / 03', 'Core changes', 'main.ts'],
  ])
  expect(chaptersOf({ files: files.slice(1, 2) })).toEqual([['01 / 01', 'Sync photos once', 'tests/a.ts']])
  expect(directoryChapterTitle('a/b/c/d/')).toBe('Update c/d')
})

test('without files there is one chapter', () => {
  const [chapter] = guideOf({}).chapters
  expect(chapter).toMatchObject({ indexLabel: '01 / 01', title: 'Sync photos once' })
  expect(chapter?.paragraphs).toEqual([[{ kind: 'text', value: 'Landed change summary.' }]])
})

test('chapters alone are summed up, and odd headings are words', () => {
  expect(guideOf({ summary: '## Queue\n- It waits\n### Store\n#### Deep' }).summaryBullets).toEqual([
    'Queue: It waits',
    'Store: #### Deep',
  ])
  expect(guideOf({ summary: '# Top\n* Point' })).toMatchObject({
    summaryParagraphs: ['# Top'],
    summaryBullets: ['Point'],
  })
})

test('new files and receipts are worth knowing', () => {
  const detail = '--- /dev/null\n+++ b/tests/a.ts\n@@ -0,0 +1 @@\n+a'
  const { reviews } = toLandedRecord(aChange({ state: 'verified' }))
  const guide = buildReadingGuide({ id: 'c', title: 't', detail, reviews })
  expect(guide.worthKnowing).toEqual(['Adds `tests/a.ts`.', 'Verification passed: Verified on main.'])
  expect(guide.categories).toEqual([{ category: 'Tests', count: 1, additions: 1, deletions: 0 }])
})
