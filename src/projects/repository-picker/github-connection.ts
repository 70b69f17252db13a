import { onTryAgain } from '#live/try-again.ts'
import { failureMessage } from '#src/backend/failure-message.ts'
import type { Stop } from '#src/lib/listeners.ts'
import { createLatest } from '#src/lib/latest.ts'
import { valueStore } from '#src/lib/value-store.ts'

export type GitHubRepositoryChoice = {
  readonly id: number
  /** Such as "owner/web". */
  readonly fullName: string
  readonly private: boolean
  readonly page: number
}

export type GitHubConnectionSnapshot = {
  readonly phase: 'loading' | 'forbidden' | 'waiting' | 'disconnected' | 'error' | 'ready'
  /** Only once they are all read. */
  readonly repositories: readonly GitHubRepositoryChoice[]
  readonly error: string
  readonly organization?: string
  /** Another one means that other repositories can be reached. */
  readonly generation?: string
  /** The page on GitHub that was opened, while it is waited for. */
  readonly continueURL?: string
  /** The page on GitHub where it is chosen which repositories can be reached. */
  readonly managementURL?: string
}

/** A server's connection to GitHub, which all of its projects share. */
export type GitHubConnection = {
  readonly getSnapshot: () => GitHubConnectionSnapshot
  readonly subscribe: (listener: () => void) => Stop
  readonly refresh: () => Promise<void>
  /** Answers the page on GitHub where the person goes on, if there is one. */
  readonly connect: () => Promise<string | undefined>
  /** Opens the server's settings of its connections. */
  readonly serverSettings?: () => void
}

export type GitHubAccess = {
  readonly canManage: boolean
  readonly organization?: string
  readonly generation?: string
  readonly managementURL?: string
  /** No answer came. */
  readonly isLost?: boolean
}

type RepositoryPage = {
  readonly repositories: readonly Omit<GitHubRepositoryChoice, 'page'>[]
  readonly hasMore: boolean
}

export type GitHubAdapter = {
  readonly access: () => Promise<GitHubAccess>
  /** Pages count from 1. */
  readonly repositories: (page: number) => Promise<RepositoryPage>
  readonly connect: () => Promise<string | undefined>
}

const POLL_MS = 2_000
const WAIT_MS = 10 * 60 * 1_000
const MAX_PAGES = 1_000
const LOST = 'Check your connection, then try again.'

const loading: GitHubConnectionSnapshot = { phase: 'loading', repositories: [], error: '' }

export function createGitHubConnection(adapter: GitHubAdapter): GitHubConnection {
  const shown = valueStore(loading)
  /** Of an installation on GitHub that is waited for, and how the connection stood before. */
  let wait: { readonly until: number; readonly before: string | undefined } | undefined
  let timer: ReturnType<typeof setTimeout> | undefined
  let followers = 0
  /** Only the latest run shows what it reads. */
  const beginRun = createLatest()

  const begin = () => {
    clearTimeout(timer)
    const isLatest = beginRun()
    return () => isLatest() && followers > 0
  }
  const show = (snapshot: Partial<GitHubConnectionSnapshot>) => shown.set({ ...loading, ...snapshot })
  const pollLater = () => (timer = setTimeout(() => void refresh(), POLL_MS))

  const refresh = async (): Promise<void> => {
    const isLatest = begin()
    try {
      const access = await adapter.access()
      if (!isLatest()) return
      if (wait && isUnchanged(access, wait.before)) {
        if (Date.now() < wait.until) return keepWaiting()
        wait = undefined
        if (!access.organization) {
          return show({ phase: 'error', error: 'GitHub connection timed out. Connect again to continue.' })
        }
      }
      wait = undefined
      const { canManage, organization, generation, managementURL, isLost } = access
      if (isLost) return show({ phase: 'error', error: LOST })
      if (!canManage) return show({ phase: 'forbidden' })
      if (!organization) return show({ phase: 'disconnected' })
      show({ organization, generation })
      const repositories = await readAll(adapter, isLatest)
      if (!isLatest()) return
      const after = await adapter.access()
      if (!isLatest()) return
      if (!after.canManage || after.generation !== generation) return await refresh()
      show({ phase: 'ready', organization, generation, managementURL, repositories })
    } catch (error) {
      if (!isLatest()) return
      show({ phase: 'error', error: failureMessage(error, 'Couldn’t load GitHub. Try again.') })
      if (wait && Date.now() < wait.until) pollLater()
    }
  }
  const keepWaiting = () => {
    const { phase, continueURL } = shown.get()
    if (phase !== 'waiting') show({ phase: 'waiting', continueURL })
    pollLater()
  }
  /** What is open on GitHub belonged to a view that is gone. */
  const readAnew = () => {
    if (wait) show({})
    wait = undefined
    void refresh()
  }
  /** What another view shows stays there until something has changed. */
  const refreshIfChanged = async () => {
    const access = await adapter.access().catch(() => undefined)
    if (access?.generation !== shown.get().generation) void refresh()
  }
  const refreshWhileWaiting = () => {
    if (wait) void refresh()
  }
  const refreshAfterLoss = () => {
    if (shown.get().error === LOST) void refresh()
  }

  return {
    getSnapshot: shown.get,
    refresh,
    async connect() {
      const isLatest = begin()
      const before = shown.get().generation
      const url = await adapter.connect()
      if (!isLatest()) {
        throw new Error('This connection window was closed. Open GitHub settings and connect again.')
      }
      if (url === undefined) {
        wait = undefined
        await refresh()
        return undefined
      }
      wait = { until: Date.now() + WAIT_MS, before }
      show({ phase: 'waiting', continueURL: url })
      void refresh()
      return url
    },
    subscribe(listener) {
      const stops = [shown.subscribe(listener), onTryAgain(refreshAfterLoss)]
      followers += 1
      if (followers === 1) addEventListener('focus', refreshWhileWaiting)
      if (followers > 1 && shown.get().phase === 'ready') void refreshIfChanged()
      else readAnew()
      return () => {
        for (const stop of stops) stop()
        followers -= 1
        if (followers > 0) {
          if (wait) readAnew()
          return
        }
        begin()
        removeEventListener('focus', refreshWhileWaiting)
      }
    },
  }
}

const isUnchanged = ({ canManage, generation, isLost }: GitHubAccess, before: string | undefined) =>
  isLost || (canManage && generation === before)

async function readAll({ repositories }: GitHubAdapter, isLatest: () => boolean) {
  const byId = new Map<number, GitHubRepositoryChoice>()
  for (let page = 1, hasMore = true; hasMore && isLatest(); page += 1) {
    if (page > MAX_PAGES) {
      throw new Error(
        'This organization has too many repositories to load. Limit the GitHub App to the repositories you need.',
      )
    }
    const answer = await repositories(page)
    for (const repository of answer.repositories) byId.set(repository.id, { ...repository, page })
    hasMore = answer.hasMore
  }
  return [...byId.values()]
}
