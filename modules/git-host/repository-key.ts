import { validateNow } from '#core/schema.ts'
import { Repository } from './data.ts'

const KEY = /^(?:(github):([\w.-]+\/[\w.-]+)(?:#(.+))?|(artifacts):([\w.-]+))$/

/** A repository as text, such as `github:acme/app#s-1`. */
export const repositoryKey = ({ host, name, via }: Repository): string =>
  via === undefined ? `${host}:${name}` : `${host}:${name}#${via}`

/** The repository that a key names, or nothing for any other text. */
export function parseRepositoryKey(key: string): Repository | undefined {
  const [, github, fullName, via, artifacts, store] = KEY.exec(key) ?? []
  const read = validateNow(Repository, { host: github ?? artifacts, name: fullName ?? store, via })
  return read.ok ? read.value : undefined
}
