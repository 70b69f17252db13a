import { expect, test } from 'vitest'
import { commitLinks } from './commit-links.ts'
import { linkFileMentions, parseFileReferences } from './file-mentions.ts'
import { fileCategory } from './guide-file.ts'
import { parseUnifiedDiff, stripDiffBlocks } from './unified-diff.ts'

const fenced = (diff: string, word = 'diff') => `\`\`\`${word}\n${diff}\n\`\`\``
const fileOf = (path: string, patch: string) => `diff --git a/${path} b/${path}\n--- a/${path}\n+++ b/${path}\n${patch}`
const counts = (text: string) =>
  parseUnifiedDiff(text, 'c').map(({ path, additions, deletions }) => [path, additions, deletions])

test('hunks tell where they stand, and number the lines of the new side', () => {
  const patch = '@@ -8,3 +12,4 @@ function load\n one\n-two\n+three\n\\ No newline\n@@ -20 +20 @@\n four'
  const [file] = parseUnifiedDiff(fenced(fileOf('src/a.ts', patch)), 'c')
  expect(file).toMatchObject({ id: 'c-file-0', name: 'a.ts', directory: 'src/', category: 'Implementation' })
  expect(file?.hunks).toEqual([
    {
      foldLabel: '↑ function load    ↕ 11 unchanged lines',
      lines: [
        { kind: 'context', number: 12, text: 'one' },
        { kind: 'removed', text: 'two' },
        { kind: 'added', number: 13, text: 'three' },
      ],
    },
    { foldLabel: '↕ 6 unchanged lines', lines: [{ kind: 'context', number: 20, text: 'four' }] },
  ])
})

test.each<[string, string, unknown[][]]>([
  [
    'a fence within a patch',
    fenced(
      `${fileOf('README.md', '@@ -1 +1,3 @@\n+```sh\n+npm start\n+```\n ## Use')}\n${fileOf('src/a.ts', '@@ -1 +1 @@\n-a\n+b')}`,
    ),
    [
      ['README.md', 3, 0],
      ['src/a.ts', 1, 1],
    ],
  ],
  [
    'lines that look like headers',
    fenced(
      `${fileOf('a.sql', '@@ -1 +1 @@\n--- old note\n+++ x\n select')}\n--- a/b.sql\n+++ b/b.sql\n@@ -1 +1 @@\n+b`,
    ),
    [
      ['a.sql', 1, 1],
      ['b.sql', 1, 0],
    ],
  ],
  ['blocks of both words', `${fenced('@@ -1 +1 @@\n+a', 'Patch')}\n${fenced('+a', 'ts')}`, [['changes.ts', 1, 0]]],
  ['a bare diff', fileOf('a.ts', '@@ -1 +1 @@\n+a\n'), [['a.ts', 1, 0]]],
  ['a file without lines', fenced(fileOf('a.ts', '@@ -1,1 +1,1 @@')), []],
  ['a directory named b', fenced(fileOf('b/a.ts', '+a')), [['b/a.ts', 1, 0]]],
  ['prose', 'Nothing but words', []],
])('%s', (_, text, files) => {
  expect(counts(text)).toEqual(files)
})

test('new files are known, and prose stays without its diffs', () => {
  const created = '--- /dev/null\n+++ b/a.ts\n@@ -0,0 +1 @@\n+a\ndiff --git a/b.ts b/b.ts\nnew file mode 100644\n+b'
  expect(parseUnifiedDiff(created, 'c').map(({ isNew }) => isNew)).toEqual([true, true])
  expect(stripDiffBlocks(`Words\n\n${fenced('+```\n+a')}\n`)).toBe('Words')
})

test('paths fall into categories', () => {
  const paths = ['a/loader.test.mjs', 'tests/data.json', 'README.md', 'docs/api.sql', '.github/workflows/ci.yml']
  expect([...paths, 'Tests/x.sql'].map(fileCategory)).toEqual([
    'Tests',
    'Tests',
    'Docs & config',
    'Docs & config',
    'Docs & config',
    'Implementation',
  ])
})

test('prose links the files that it names', () => {
  const files = parseFileReferences('`db/cache.sql`, `db/cache.sql`, `two words.ts`, `a.png`', 'c')
  expect(files.map(({ path }) => path)).toEqual(['db/cache.sql'])
  const link = (label: string) => ({ kind: 'link', label, targetFileId: 'c-ref-0' })
  const text = (value: string) => ({ kind: 'text', value })
  expect(linkFileMentions('See `Cache.sql`, `db/cache.sql:12`, [it](#c-ref-0), [that](#x) `x`', files)).toEqual([
    text('See '),
    link('Cache.sql'),
    text(', '),
    { kind: 'code', value: 'db/cache.sql:12' },
    text(', '),
    link('it'),
    text(', '),
    text('that'),
    text(' '),
    { kind: 'code', value: 'x' },
  ])
  expect(linkFileMentions('', files)).toEqual([text('')])
})

test('an address leads to its pull request and its commit', () => {
  const repository = 'https://github.com/tidepool/app'
  const sha = '3f1c9ab8d2e4'
  const commitUrl = `${repository}/commit/${sha}`
  expect(commitLinks(`${repository}/pull/42`, sha)).toEqual({
    pullRequest: { number: 42, label: 'PR #42', url: `${repository}/pull/42` },
    commitUrl,
    commitLabel: '3f1c9ab',
  })
  expect(commitLinks(commitUrl)).toEqual({ commitUrl, commitLabel: '3f1c9ab' })
  expect(commitLinks('http://git.example/x')).toEqual({ commitLabel: 'http://git.example/x' })
  expect(commitLinks(undefined, sha)).toEqual({ commitLabel: '3f1c9ab' })
})
