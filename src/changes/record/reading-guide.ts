import { linkFileMentions, parseFileReferences, type GuideSegment } from './file-mentions.ts'
import { fileCategories, type FileCategory, type GuideFile } from './guide-file.ts'
import type { LandedRecord } from './landed-record.ts'
import { parseUnifiedDiff, stripDiffBlocks } from './unified-diff.ts'

export type ReadingGuide = {
  readonly summaryParagraphs: readonly string[]
  readonly summaryBullets: readonly string[]
  readonly worthKnowing: readonly string[]
  readonly chapters: readonly GuideChapter[]
  readonly files: readonly GuideFile[]
  readonly totalAdditions: number
  readonly totalDeletions: number
  readonly categories: readonly CategoryTotal[]
}

export type GuideChapter = {
  readonly id: string
  readonly indexLabel: string
  readonly title: string
  readonly paragraphs: readonly (readonly GuideSegment[])[]
  readonly files: readonly GuideFile[]
}

type LineTotals = { readonly additions: number; readonly deletions: number }
type CategoryTotal = LineTotals & { readonly category: FileCategory; readonly count: number }

type GuideSource = Pick<LandedRecord, 'id' | 'title' | 'detail' | 'reviews'>

/** Tells a change as a story: what it is about, then chapter by chapter with the files of each. */
export function buildReadingGuide(record: GuideSource): ReadingGuide {
  const prose = stripDiffBlocks(record.detail)
  const parsed = parseUnifiedDiff(record.detail, record.id)
  const files = parsed.length > 0 ? parsed : parseFileReferences(prose, record.id)
  const { paragraphs, bullets, sections } = readProse(prose)
  const summary = [...paragraphs, ...bullets]

  const drafts =
    sections.length > 0
      ? sectionChapters(sections, files, record.title)
      : files.length > 0
        ? directoryChapters(files, summary, record.title)
        : [plainChapter(summary, record.title)]
  const firstLines = sections.flatMap(({ title, lines: [first] }) => (first ? `${title}: ${withoutBullet(first)}` : []))
  const { additions, deletions } = lineTotals(files)
  return {
    summaryParagraphs: paragraphs,
    summaryBullets: summary.length > 0 ? bullets : firstLines,
    worthKnowing: worthKnowing(files, record.reviews),
    chapters: drafts.map((draft, index) => ({
      id: `${record.id}-ch-${index}`,
      indexLabel: chapterIndexLabel(index, drafts.length),
      ...draft,
    })),
    files,
    totalAdditions: additions,
    totalDeletions: deletions,
    categories: fileCategories.flatMap(category => {
      const own = files.filter(file => file.category === category)
      return own.length > 0 ? [{ category, count: own.length, ...lineTotals(own) }] : []
    }),
  }
}

export const chapterIndexLabel = (index: number, count: number): string =>
  [index + 1, count].map(number => String(number).padStart(2, '0')).join(' / ')

export const directoryChapterTitle = (directory: string): string =>
  directory ? `Update ${directory.replace(/\/$/, '').split('/').slice(-2).join('/')}` : 'Core changes'

type Section = { readonly title: string; readonly lines: string[] }
type ChapterDraft = Pick<GuideChapter, 'title' | 'paragraphs' | 'files'>

const BULLET = /^[-*•]\s+/
const withoutBullet = (line: string) => line.replace(BULLET, '')

function readProse(prose: string) {
  const paragraphs: string[] = []
  const bullets: string[] = []
  const sections: Section[] = []
  for (const line of prose.split('\n').map(text => text.trim())) {
    const title = /^#{2,3}\s+(.+)$/.exec(line)?.[1]
    if (title) sections.push({ title, lines: [] })
    else if (line) (sections.at(-1)?.lines ?? (BULLET.test(line) ? bullets : paragraphs)).push(line)
  }
  return { paragraphs, bullets: bullets.map(withoutBullet), sections }
}

function sectionChapters(sections: readonly Section[], files: readonly GuideFile[], fallback: string): ChapterDraft[] {
  const chapterOf = chapterFinder(sections)
  const chapterFiles = groupBy(files, chapterOf)
  return sections.map(({ title, lines }, index) => {
    const own = chapterFiles.get(index) ?? []
    const linked = own.length > 0 ? own : files
    return {
      title,
      files: own,
      paragraphs:
        lines.length > 0 ? lines.map(line => linkFileMentions(withoutBullet(line), linked)) : [plainText(fallback)],
    }
  })
}

/** A file belongs where its whole path stands, else where its name or directory does, else to the last chapter. */
function chapterFinder(sections: readonly Section[]) {
  const texts = sections.map(({ lines }) => lines.join('\n'))
  return ({ path, name, directory }: GuideFile): number => {
    const named = texts.findIndex(text => text.includes(path))
    if (named !== -1) return named
    const meant = texts.findIndex(text => text.includes(name) || (directory && text.includes(directory)))
    return meant === -1 ? sections.length - 1 : meant
  }
}

function directoryChapters(files: readonly GuideFile[], summary: readonly string[], title: string): ChapterDraft[] {
  const groups = groupBy(files, ({ category, directory }) =>
    category === 'Tests' ? 'Tests and verification' : directoryChapterTitle(directory),
  )
  return [...groups].map(([key, own], index) => {
    const about = summary.filter(item => own.some(({ name }) => item.includes(name)))
    const lines = about.length > 0 ? about : index === 0 ? summary.slice(0, 2) : [`Touches ${codeList(own, 'name')}.`]
    return {
      title: groups.size === 1 ? title : key,
      files: own,
      paragraphs: lines.map(line => linkFileMentions(line, own)),
    }
  })
}

const plainChapter = (summary: readonly string[], title: string): ChapterDraft => ({
  title,
  files: [],
  paragraphs: (summary.length > 0 ? summary : ['Landed change summary.']).map(plainText),
})

const plainText = (value: string): GuideSegment[] => [{ kind: 'text', value }]

const codeList = (files: readonly GuideFile[], key: 'name' | 'path') => files.map(file => `\`${file[key]}\``).join(', ')

function worthKnowing(files: readonly GuideFile[], reviews: LandedRecord['reviews']) {
  const added = files.filter(({ isNew }) => isNew)
  const receipts = reviews.flatMap(({ status, evidence }) =>
    evidence.trim() ? `${status === 'passed' ? 'Verification passed' : 'Follow-up noted'}: ${evidence.trim()}` : [],
  )
  return [...(added.length > 0 ? [`Adds ${codeList(added, 'path')}.`] : []), ...receipts]
}

const lineTotals = (files: readonly GuideFile[]): LineTotals => ({
  additions: files.reduce((sum, file) => sum + file.additions, 0),
  deletions: files.reduce((sum, file) => sum + file.deletions, 0),
})

function groupBy<Thing, Key>(
  things: readonly Thing[],
  keyOf: (thing: Thing) => Key,
): ReadonlyMap<Key, readonly Thing[]> {
  const groups = new Map<Key, Thing[]>()
  for (const thing of things) {
    const key = keyOf(thing)
    const group = groups.get(key)
    if (group) group.push(thing)
    else groups.set(key, [thing])
  }
  return groups
}
