import type { Element } from 'hast'
import type { LanguageRegistration } from 'shiki/core'

/** The languages that messages show in colours. Each is a part of the bundle that is fetched when a message needs it. */
export const grammars = {
  bash: () => import('@shikijs/langs/bash'),
  css: () => import('@shikijs/langs/css'),
  diff: () => import('@shikijs/langs/diff'),
  go: () => import('@shikijs/langs/go'),
  html: () => import('@shikijs/langs/html'),
  javascript: () => import('@shikijs/langs/javascript'),
  json: () => import('@shikijs/langs/json'),
  jsx: () => import('@shikijs/langs/jsx'),
  kotlin: () => import('@shikijs/langs/kotlin'),
  markdown: () => import('@shikijs/langs/markdown'),
  python: () => import('@shikijs/langs/python'),
  rust: () => import('@shikijs/langs/rust'),
  sql: () => import('@shikijs/langs/sql'),
  swift: () => import('@shikijs/langs/swift'),
  toml: () => import('@shikijs/langs/toml'),
  tsx: () => import('@shikijs/langs/tsx'),
  typescript: () => import('@shikijs/langs/typescript'),
  yaml: () => import('@shikijs/langs/yaml'),
} satisfies Record<string, () => Promise<{ default: LanguageRegistration[] }>>

export type CodeLanguage = keyof typeof grammars

const otherNames = new Map<string, CodeLanguage>([
  ['ts', 'typescript'],
  ['mts', 'typescript'],
  ['cts', 'typescript'],
  ['js', 'javascript'],
  ['mjs', 'javascript'],
  ['cjs', 'javascript'],
  ['sh', 'bash'],
  ['shell', 'bash'],
  ['zsh', 'bash'],
  ['shellscript', 'bash'],
  ['py', 'python'],
  ['rs', 'rust'],
  ['yml', 'yaml'],
  ['md', 'markdown'],
  ['jsonc', 'json'],
  ['patch', 'diff'],
  ['kt', 'kotlin'],
  ['htm', 'html'],
])

/** What stands above a block of code. */
export function languageOf({ properties: { className } }: Element): string | undefined {
  const names = Array.isArray(className) ? className.map(String) : []
  return names.find(name => name.startsWith('language-'))?.slice('language-'.length)
}

/** The language that somebody wrote above a block of code, if it can be shown in colours. */
export function messageCodeLanguage(word: string): CodeLanguage | undefined {
  const name = word.toLowerCase()
  return otherNames.get(name) ?? (isCodeLanguage(name) ? name : undefined)
}

const isCodeLanguage = (name: string): name is CodeLanguage => Object.hasOwn(grammars, name)
