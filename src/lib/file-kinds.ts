/** What kind of file a file is. It decides which preview, icon and words it gets. */
export type FileKind = keyof typeof labels

const labels = {
  pdf: 'PDF document',
  docx: 'Word document',
  xlsx: 'Excel spreadsheet',
  csv: 'CSV table',
  markdown: 'Markdown',
  code: 'Code',
  text: 'Text file',
  image: 'Image',
  audio: 'Audio',
  video: 'Video',
  unsupported: 'File',
}

export const fileKindLabel = (kind: FileKind): string => labels[kind]

export const isPreviewable = (name: string, type?: string): boolean => fileKindOf(name, type) !== 'unsupported'

export function fileKindOf(name: string, type?: string): FileKind {
  const extension = extensionOf(name)
  // Systems take a TypeScript file for a video, whose extension it shares. Each has its own name for that.
  const mime = extension === 'ts' ? mimeOf(type).replace(/^video\/.*/, '') : mimeOf(type)
  const document = documentTypes.get(mime) ?? documentExtensions.find(kind => kind === extension)
  if (document) return document
  const media = mediaKinds.find(kind => mime.startsWith(`${kind}/`) || mediaExtensions[kind].includes(extension))
  if (media) return media
  if (markdownExtensions.includes(extension)) return 'markdown'
  if (codeLanguageOf(name, type)) return 'code'
  return mime.startsWith('text/') || textExtensions.includes(extension) ? 'text' : 'unsupported'
}

/** The language to highlight a file in, if it holds code. */
export function codeLanguageOf(name: string, type?: string): string | undefined {
  const mime = mimeOf(type)
  const language = codeExtensions.get(extensionOf(name)) ?? codeTypes.get(mime)
  if (language) return language
  if (mime.endsWith('+json')) return 'json'
  return mime.endsWith('+xml') ? 'xml' : undefined
}

/** Whether a word names a language, or its files. */
export const isCodeLanguage = (word: string): boolean =>
  codeExtensions.has(word.toLowerCase()) || [...codeExtensions.values()].includes(word.toLowerCase())

/** Whether a web page that comes for a file may be the file itself. Else a gateway says something in its place. */
export const mayBeWebPage = (name: string, type?: string): boolean =>
  /^[^.]*$|html?$/i.test(name) || mimeOf(type) === 'text/html'

/** The type of a picture that comes without one, by its name. Empty for any other file. */
export const pictureTypeOf = (name: string): string => pictureTypes.get(extensionOf(name)) ?? ''

function extensionOf(name: string): string {
  const file = name.slice(name.lastIndexOf('/') + 1).toLowerCase()
  if (file === 'dockerfile' || file === 'makefile') return file
  return file.includes('.') ? file.slice(file.lastIndexOf('.') + 1) : ''
}

const mimeOf = (type = '') => type.replace(/;.*/s, '').trim().toLowerCase()

const documentExtensions = ['pdf', 'docx', 'xlsx', 'csv'] as const
const documentTypes = new Map<string, FileKind>(
  Object.entries({
    'application/pdf': 'pdf',
    'application/vnd.openxmlformats-officedocument.wordprocessingml.document': 'docx',
    'application/vnd.openxmlformats-officedocument.spreadsheetml.sheet': 'xlsx',
    'text/csv': 'csv',
    'text/markdown': 'markdown',
    'text/x-markdown': 'markdown',
  } as const),
)

const mediaKinds = ['image', 'audio', 'video'] as const
const mediaExtensions: Readonly<Record<(typeof mediaKinds)[number], readonly string[]>> = {
  image: ['avif', 'bmp', 'gif', 'ico', 'jpeg', 'jpg', 'png', 'svg', 'webp'],
  audio: ['aac', 'flac', 'm4a', 'mp3', 'oga', 'ogg', 'opus', 'wav'],
  video: ['m4v', 'mov', 'mp4', 'ogv', 'webm'],
}
const markdownExtensions = ['markdown', 'md', 'mdx']
const textExtensions = ['cfg', 'log', 'tsv', 'txt']

const codeExtensions = languages({
  bash: 'bash sh zsh',
  c: 'c h',
  cpp: 'cpp hpp',
  csharp: 'cs',
  css: 'css',
  diff: 'diff patch',
  dockerfile: 'dockerfile',
  go: 'go',
  graphql: 'graphql',
  ini: 'conf env ini toml',
  java: 'java',
  javascript: 'cjs js jsx mjs',
  json: 'json jsonc',
  kotlin: 'kt',
  less: 'less',
  lua: 'lua',
  makefile: 'makefile',
  php: 'php',
  python: 'py',
  ruby: 'rb',
  rust: 'rs',
  scss: 'scss',
  sql: 'sql',
  swift: 'swift',
  typescript: 'ts tsx',
  xml: 'htm html xml',
  yaml: 'yaml yml',
})
const codeTypes = languages({
  bash: 'application/x-sh',
  css: 'text/css',
  javascript: 'application/javascript text/javascript',
  json: 'application/json',
  python: 'text/x-python',
  sql: 'application/sql',
  typescript: 'application/typescript text/typescript',
  xml: 'application/xml text/html text/xml',
  yaml: 'application/yaml text/yaml',
})

function languages(words: Readonly<Record<string, string>>): ReadonlyMap<string, string> {
  return new Map(Object.entries(words).flatMap(([language, list]) => list.split(' ').map(word => [word, language])))
}

const pictureTypes = new Map(
  Object.entries({
    avif: 'image/avif',
    bmp: 'image/bmp',
    gif: 'image/gif',
    ico: 'image/x-icon',
    jpeg: 'image/jpeg',
    jpg: 'image/jpeg',
    png: 'image/png',
    svg: 'image/svg+xml',
    webp: 'image/webp',
  }),
)
