import { expect, test } from 'vitest'
import type { Change } from '#modules/change/data.ts'
import { aChange } from '../testing/a-change.ts'
import { changeChecks, changeDetailMarkdown, incidentNote, toLandedRecord, triageLabel } from './landed-record.ts'

const finding = (summary: string, place = {}): Change['findings'][number] => ({ severity: 'high', summary, ...place })

test.each<[Partial<Change>, object | undefined, string | undefined]>([
  [{ state: 'landed' }, undefined, undefined],
  [{ state: 'reverted', findings: [finding('a')] }, undefined, undefined],
  [
    { state: 'verified' },
    { by: 'checks', evidence: 'Verified on main.', status: 'passed' },
    'Verified commit 3f1c9ab on main.',
  ],
  [
    { state: 'attention', findings: [finding('a'), finding('b')] },
    { evidence: 'a; b', status: 'changes_requested' },
    'high: a\nhigh: b',
  ],
])('%o', (given, review, detail) => {
  const change = aChange(given)
  expect(toLandedRecord(change).reviews).toEqual(review ? [expect.objectContaining(review)] : [])
  expect(changeChecks(change)[0]?.detail).toBe(detail)
})

test('a record is named after its pull request, and a time that cannot be read is now', () => {
  const { key, at } = toLandedRecord(aChange({ pullRequestNumber: 42, landedAt: 'soon' }))
  expect([key, Date.now() - at < 1000]).toEqual(['#42', true])
  expect(toLandedRecord(aChange({ id: 'c-1' })).key).toBe('c-1')
})

test('the detail tells the summary, the points, the chapters, the findings, and the diff', () => {
  const guide = {
    whatLanded: ['One', 'Two'],
    worthKnowing: ['Unsaid'],
    chapters: [{ title: 'Queue', prose: 'It waits.', files: ['a.ts', 'b.ts'] }],
  }
  const findings = [finding('Old link', { path: 'docs/setup.md', line: 12 }), finding('Typo', { path: 'a.ts' })]
  const files = [
    { path: 'a.ts', additions: 0, deletions: 0 },
    { path: 'b.ts', additions: 1, deletions: 0, patch: '@@ -1 +1 @@\n+b' },
  ]
  expect(changeDetailMarkdown(aChange({ summary: ' Sync. ', guide, findings, files }))).toBe(`Sync.

- One
- Two

## Queue

It waits.

Touches \`a.ts\`, \`b.ts\`.

## Findings

- **high**: Old link (\`docs/setup.md:12\`)
- **high**: Typo (\`a.ts\`)

\`\`\`diff
diff --git a/a.ts b/a.ts
--- a/a.ts
+++ b/a.ts
@@ -1,1 +1,1 @@
diff --git a/b.ts b/b.ts
--- a/b.ts
+++ b/b.ts
@@ -1 +1 @@
+b
\`\`\``)
})

test('notes name who judged a change, and who handles what it broke', () => {
  const labels = ['tesk-latest', 'Pre-Merge-Review', 'maker/model'].map(
    model => triageLabel({ triage: { model, summary: 's', needsReview: false } })?.label,
  )
  expect(labels).toEqual(['Tesk', 'Pre-merge review', 'Triage'])
  const incident = { claimedBy: 'mara', botId: 'bot', status: 'fixing', summary: 's', updatedAt: '' } as const
  expect(incidentNote({ incident }, id => `<${id}>`)?.holder).toBe('<bot>')
})
