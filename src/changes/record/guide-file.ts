/** A file of a landed change, as its guide shows it. */
export type GuideFile = {
  readonly id: string
  readonly path: string
  readonly name: string
  /** With its last slash; empty at the top of the repository. */
  readonly directory: string
  readonly category: FileCategory
  readonly additions: number
  readonly deletions: number
  readonly isNew: boolean
  readonly hunks: readonly GuideHunk[]
}

export type GuideHunk = { readonly foldLabel?: string; readonly lines: readonly GuideLine[] }

export type GuideLine = {
  readonly kind: 'added' | 'removed' | 'context'
  /** On the new side, so removed lines have none. */
  readonly number?: number
  readonly text: string
}

export const fileCategories = ['Implementation', 'Tests', 'Docs & config'] as const
export type FileCategory = (typeof fileCategories)[number]

export function fileCategory(path: string): FileCategory {
  if (/\.(?:test|spec)\.(?:tsx?|m?js)$/i.test(path) || /(?:^|\/)tests?\//.test(path)) return 'Tests'
  const isConfig = /\.(?:mdx?|txt|jsonc?|ya?ml|toml|css)$/i.test(path) || /(?:^|\/)(?:docs|\.github)\//.test(path)
  return isConfig ? 'Docs & config' : 'Implementation'
}

/** Takes away the side of a diff that a path is told with. */
export const barePath = (path: string): string => path.trim().replace(/^[ab]\//, '')

export function splitFilePath(path: string): { readonly name: string; readonly directory: string } {
  const bare = barePath(path)
  const end = bare.lastIndexOf('/') + 1
  return { name: bare.slice(end), directory: bare.slice(0, end) }
}
