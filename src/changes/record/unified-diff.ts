import { barePath, fileCategory, splitFilePath, type GuideFile, type GuideHunk, type GuideLine } from './guide-file.ts'

// A line of a patch begins with its marker, so a fence within one never stands at the very start of a line.
const DIFF_BLOCK = /```(?:diff|patch)[^\S\n]*\n([\s\S]*?)^```/gim

/** The files that a text's fenced diffs change, or the text itself where it is a bare diff. */
export function parseUnifiedDiff(text: string, idPrefix: string): GuideFile[] {
  const files: OpenFile[] = []
  for (const body of diffBodies(text)) readDiff(body, files)
  return files.flatMap(({ hunks, path, ...counts }, index) => {
    const filled = hunks.filter(({ lines }) => lines.length > 0)
    if (filled.length === 0) return []
    const id = `${idPrefix}-file-${index}`
    return [{ id, path, ...splitFilePath(`b/${path}`), category: fileCategory(path), ...counts, hunks }]
  })
}

export const stripDiffBlocks = (text: string): string => text.replace(DIFF_BLOCK, '').trim()

type OpenFile = {
  readonly path: string
  additions: number
  deletions: number
  isNew: boolean
  readonly hunks: (GuideHunk & { readonly lines: GuideLine[] })[]
}

function diffBodies(text: string): string[] {
  const blocks = [...text.matchAll(DIFF_BLOCK)].map(([, body = '']) => body)
  if (blocks.length > 0) return blocks.filter(Boolean)
  return /^(?:diff --git |---\s+\S)/m.test(text) ? [text] : []
}

function readDiff(body: string, files: OpenFile[]) {
  const lines = body.split(/\r?\n/)
  let file = files.at(-1)
  let hunk: OpenFile['hunks'][number] | undefined
  let oldPath = ''
  let next = 1

  const open = (given: string, isNew = false) => {
    const path = barePath(given)
    if (!path || path === '/dev/null') return
    file = { path, additions: 0, deletions: 0, isNew, hunks: [] }
    files.push(file)
    next = 1
  }
  const openHunk = (opened: OpenFile, foldLabel?: string) => {
    hunk = { ...(foldLabel && { foldLabel }), lines: [] }
    opened.hunks.push(hunk)
    return hunk
  }

  for (const [index, line] of lines.entries()) {
    const following = lines[index + 1]
    if (line.startsWith('diff --git ')) {
      const paths = /^diff --git a\/(\S+) b\/(\S+)$/.exec(line)
      hunk = undefined
      oldPath = paths?.[1] ?? ''
      if (paths) open(`b/${paths[2]}`)
    } else if (line.startsWith('--- ') && (!hunk || isFileHeader(lines, index))) {
      hunk = undefined
      oldPath = line.slice(4).trim()
    } else if (line.startsWith('+++ ') && !hunk) {
      const path = line.slice(4).trim()
      const isNew = oldPath === '/dev/null'
      if (file?.path !== barePath(path)) open(path, isNew)
      else if (isNew) file.isNew = true
    } else if (line.startsWith('new file mode')) {
      if (file) file.isNew = true
    } else if (line.startsWith('@@ ')) {
      const header = /^@@ -\d+(?:,\d+)? \+(\d+)(?:,\d+)? @@(.*)$/.exec(line)
      const start = header ? Number(header[1]) : 1
      if (!file) open('changes.ts')
      if (file) openHunk(file, foldLabel(header?.[2]?.trim(), start - next))
      next = start
    } else if (file && !/^(?:index |\\ No newline)/.test(line)) {
      // The break before the next file or the fence belongs to no line.
      if (line === '' && (following === undefined || following.startsWith('diff --git '))) continue
      const kind = line === '' ? 'context' : LINE_KINDS[line.charAt(0)]
      const { lines: read } = hunk ?? openHunk(file)
      if (!kind) continue
      read.push({ kind, ...(kind !== 'removed' && { number: next++ }), text: line.slice(1) })
      if (kind === 'added') file.additions++
      if (kind === 'removed') file.deletions++
    }
  }
}

const LINE_KINDS: Readonly<Record<string, GuideLine['kind']>> = { '+': 'added', '-': 'removed', ' ': 'context' }

/** Within a hunk, a removed line such as "-- note" looks like the header of a file. */
const isFileHeader = (lines: readonly string[], index: number) =>
  Boolean(lines[index + 1]?.startsWith('+++ ') && lines[index + 2]?.startsWith('@@ '))

function foldLabel(heading: string | undefined, unchanged: number) {
  const parts = [heading && `↑ ${heading}`, unchanged > 0 && `↕ ${unchanged} unchanged lines`]
  return parts.filter(Boolean).join('    ')
}
