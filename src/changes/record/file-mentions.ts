import { fileCategory, splitFilePath, type GuideFile } from './guide-file.ts'

/** A piece of a line of prose. */
export type GuideSegment =
  | { readonly kind: 'text' | 'code'; readonly value: string }
  | { readonly kind: 'link'; readonly label: string; readonly targetFileId: string }

const CODE_SPAN = /`([^`]+)`/g
const FILE_PATH = /^(?:[\w.-]+\/)*[\w.-]+\.(?:tsx?|m?js|json|md|css|ya?ml|sql)$/
const MENTION = /\[([^\]]+)\]\(#([\w./-]+)\)|`([^`]+)`/g

/** The files that a text without a diff names. */
export function parseFileReferences(text: string, idPrefix: string): GuideFile[] {
  const spans = [...text.matchAll(CODE_SPAN)].map(([, content = '']) => content)
  return [...new Set(spans.filter(span => FILE_PATH.test(span)))].map((path, index) => ({
    id: `${idPrefix}-ref-${index}`,
    path,
    ...splitFilePath(path),
    category: fileCategory(path),
    additions: 0,
    deletions: 0,
    isNew: false,
    hunks: [],
  }))
}

export function linkFileMentions(line: string, files: readonly GuideFile[]): GuideSegment[] {
  const ids = new Map(files.flatMap(({ id, path, name }) => [path, name].map(key => [key.toLowerCase(), id])))
  const find = (target: string) => ids.get(target.toLowerCase())
  const segments: GuideSegment[] = []
  const addText = (value: string) => value && segments.push({ kind: 'text', value })

  let end = 0
  for (const match of line.matchAll(MENTION)) {
    const [whole, label, anchor = '', code = ''] = match
    addText(line.slice(end, match.index))
    end = match.index + whole.length
    const fileId = label ? (find(anchor) ?? files.find(({ id }) => id === anchor)?.id) : find(code)
    if (fileId) segments.push({ kind: 'link', label: label ?? code, targetFileId: fileId })
    else if (label) addText(label)
    else segments.push({ kind: 'code', value: code })
  }
  addText(line.slice(end))
  return segments.length > 0 ? segments : [{ kind: 'text', value: line }]
}
