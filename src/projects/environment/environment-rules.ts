import type { EnvironmentRules } from '../data/environment-form.ts'

/** What package managers load from. */
export const packageRegistryHosts: readonly string[] = [
  'registry.npmjs.org',
  '*.npmjs.org',
  '*.npmjs.com',
  'registry.yarnpkg.com',
  '*.yarnpkg.com',
  'jsr.io',
  '*.jsr.io',
  'bun.sh',
  'nodejs.org',
  'pypi.org',
  'files.pythonhosted.org',
  '*.pythonhosted.org',
  'deb.debian.org',
  'security.debian.org',
  'deb.nodesource.com',
  'crates.io',
  '*.crates.io',
  'proxy.golang.org',
  'sum.golang.org',
  'rubygems.org',
  '*.rubygems.org',
  'github.com',
  '*.github.com',
  '*.githubusercontent.com',
  'codeload.github.com',
]

const HOST = /^(?:\*\.)?[a-z\d-]+(?:\.[a-z\d-]+)*(?::\d{1,5})?$/

/** The host of what somebody typed, perhaps a whole address. "*.example.com" stands for all below it. */
export function normalizeHostPattern(text: string): string | undefined {
  const host = text
    .trim()
    .toLowerCase()
    .replace(/^[a-z]+:\/\//, '')
    .replace(/\/[^]*$/, '')
  return HOST.test(host) ? host : undefined
}

/** A name at the start of a line, then a text in quotes, which may have several lines, or the rest up to a comment. */
const ENTRY = /^[^\S\n]*(?:export[^\S\n]+)?([a-z_]\w*)[^\S\n]*=[^\S\n]*(?:"((?:[^"\\]|\\[^])*)"|'([^']*)'|([^#\n]*))/gim

/** Variables as a person writes them, "KEY=value" on each line. */
export const parseEnvVariables = (text: string): Record<string, string> =>
  Object.fromEntries(
    Array.from(text.matchAll(ENTRY), ([, name = '', double, single, plain = '']) => [
      name,
      double === undefined ? (single ?? plain.trim()) : unescaped(double),
    ]),
  )

/** The first line that is neither a variable nor a comment. */
export const strayEnvLine = (text: string): string | undefined =>
  text
    .replace(ENTRY, '#') // what follows on its last line is a comment
    .split('\n')
    .map(line => line.trim())
    .find(line => line && !line.startsWith('#'))

/** The first line whose value would end at a "#" within a word, as in a colour or an address. */
export function cutEnvLine(text: string): string | undefined {
  const cut = Array.from(text.matchAll(ENTRY)).find(
    ({ 0: entry, 4: plain, index }) => plain !== undefined && text[index + entry.length] === '#' && /\S$/.test(entry),
  )
  return cut && text.slice(cut.index).split('\n', 1)[0]?.trim()
}

const unescaped = (text: string) => text.replace(/\\(.)/g, (_, letter) => (letter === 'n' ? '\n' : letter))

export const environmentRules: EnvironmentRules = {
  parseVariables: parseEnvVariables,
  registryHosts: packageRegistryHosts,
}
