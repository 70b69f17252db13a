import { parseRepositoryKey } from '#modules/git-host/repository-key.ts'
import type { Store } from '../server/store.ts'
import { checkScope } from './scopes.ts'

type Branch = {
  readonly name: string
  readonly tip: string
  /** The titles of the commits that only this side holds, newest first. */
  readonly own?: readonly string[]
}

export type Repository = {
  /** `owner/name` */
  readonly name: string
  readonly private: boolean
  /** The first is the default one. */
  readonly branches: readonly Branch[]
}

/** The repositories on GitHub that a server's connection reaches. */
export const connections = (store: Store) => store.table<readonly Repository[]>('gitHubConnections')

/** The projects that have a store of code of their own. */
export const codeStores = (store: Store) => store.table<true>('codeStores')

export const repositoryOf = (store: Store, via: string | undefined, name: string): Repository | undefined =>
  connections(store)
    .get(via ?? '')
    ?.find(known => known.name.toLowerCase() === name.toLowerCase())

/** A repository is reached through a server's connection, so only by who is there. */
export function checkRepository(who: { readonly store: Store; readonly userId: string }, key: string) {
  const { name = '', via } = parseRepositoryKey(key) ?? {}
  if (repositoryOf(who.store, via, name)) checkScope(who, `server:${via}`)
}

/** What a commit would be called. */
export const newCommit = (id: string) => id.replaceAll('-', '').slice(0, 7)
