import type { EventEmitter } from 'node:events'
import { randomId } from '#core/random-id.ts'
import { createModuleClient } from '#frontend/live/module-client.ts'
import { RpcError } from '#frontend/live/rpc-error.ts'
import { waitForRetry } from '#live/retry.ts'
import { Here, Waiting } from '#modules/computer/data.ts'
import { createComputerCalls, type ComputerCalls } from './computer-calls.ts'
import { openZulSubscription, type LiveNotice, type LiveSource } from './live-notices.ts'
import type { RunnerHelper } from './runner-helper.ts'

export type ComputerLinkOptions = {
  readonly baseUrl: string
  /** Emits `change` when somebody signed in or out. */
  readonly account: EventEmitter<{ change: [] }>
  readonly token: () => Promise<string | null>
  readonly deviceId: () => Promise<string>
  /** What the person knows this computer by. */
  readonly name: () => string
  readonly runner: Pick<RunnerHelper, 'run' | 'cancel'>
  readonly fetch?: LiveSource['fetch']
  readonly subscribe?: typeof openZulSubscription
  /** Hears of every change of the allowed folders. */
  readonly onFolders?: (folders: readonly string[]) => void
  /** Hears how many calls are in progress. */
  readonly running?: (count: number) => void
}

export type ComputerLink = {
  /** Calls in progress are still answered. */
  stop(): void
  running(): number
  /** The folders in which the signed-in person allows work on this computer. */
  folders(): readonly string[]
}

const hereEveryMs = 15_000
const fallbackPollMs = 1_000
const afterFailureMs = 5 * fallbackPollMs
/** Notices tell of new calls. Asking is then only for those that got lost. */
const liveCatchUpMs = 15_000
/** A connection that broke while the computer slept never answers. */
const giveUpAfterMs = 30_000

/** Lets a person's threads and bots work on this computer: takes the calls that the backend holds for it. */
export function startComputerLink(options: ComputerLinkOptions): ComputerLink {
  const { account, runner } = options
  const calls = createComputerCalls(runner, options.running)
  let folders: readonly string[] = []
  let session = new AbortController()
  let isStopped = false

  function setFolders(next: readonly string[]) {
    if (next.length === folders.length && next.every((folder, index) => folder === folders[index])) return
    folders = [...next]
    options.onFolders?.([...next])
  }
  function endSession() {
    session.abort()
    setFolders([])
  }
  function changePerson() {
    endSession()
    calls.cancel()
  }
  account.on('change', changePerson)

  async function run() {
    while (!isStopped) {
      session = new AbortController()
      const { signal } = session
      const token = await options.token()
      if (token) await serve({ ...options, token, signal, calls, setFolders })
      else await waitForRetry(afterFailureMs, signal)
    }
  }
  void run()

  return {
    stop() {
      isStopped = true
      account.off('change', changePerson)
      endSession()
    },
    running: () => calls.count(),
    folders: () => [...folders],
  }
}

type Session = Omit<ComputerLinkOptions, 'token'> & {
  readonly token: string
  /** Aborts when the person changes or the link stops. */
  readonly signal: AbortSignal
  readonly calls: ComputerCalls
  readonly setFolders: (folders: readonly string[]) => void
}

/** Announces this computer and takes its calls until the session is over. */
async function serve(session: Session): Promise<void> {
  const { baseUrl, token, fetch: send = fetch, signal, calls, setFolders, subscribe = openZulSubscription } = session
  const backend = createModuleClient({ baseUrl, token, fetch: send })
  /** For the questions of a pass, which end with it. */
  const poll = createModuleClient({
    baseUrl,
    token,
    fetch: (url, request) => send(url, { ...request, signal: asking.signal }),
  })
  const deviceId = await session.deviceId()
  let live: { readonly ownerId: string; readonly close: () => void } | undefined
  let announcedAt = -Infinity
  let foldersFrom = 0
  let asking = new AbortController()
  let pause = new AbortController()
  signal.addEventListener('abort', () => {
    live?.close()
    asking.abort()
    pause.abort()
  })

  /** A new stream begins with old notices, which must not bring back a folder that was taken off since. */
  function takeFolders({ folders, updatedAt }: { readonly folders: readonly string[]; readonly updatedAt: string }) {
    const from = Date.parse(updatedAt)
    if (from < foldersFrom) return
    foldersFrom = from
    setFolders(folders)
  }

  function hear(notice: LiveNotice) {
    if (signal.aborted) return
    if (notice.kind === 'reconnected') return pause.abort()
    if (notice.deviceId && notice.deviceId !== deviceId) return
    if (notice.kind === 'called') pause.abort()
    else if (notice.kind === 'cancelled') calls.cancel(notice.ids)
    else takeFolders(notice)
  }

  function ensureLive(ownerId: string) {
    if (live?.ownerId === ownerId) return
    live?.close()
    live = undefined
    foldersFrom = 0
    const subscription = subscribe({ baseUrl, token, fetch: send }, ownerId, hear)
    live = { ownerId, close: () => subscription.close() }
  }

  async function announce() {
    const input = { deviceId, name: session.name(), requestId: randomId() }
    const here = Here.safeParse(await poll.call('computer.connect', input)).data
    announcedAt = performance.now()
    if (!here || signal.aborted) return
    ensureLive(here.ownerId)
    takeFolders(here)
  }

  async function takeCalls() {
    const before = foldersFrom
    const waiting = Waiting.safeParse(await poll.call('computer.waiting', { deviceId })).data
    if (!waiting || signal.aborted) return
    if (foldersFrom !== before) return pause.abort() // a notice overtook the answer: ask again
    setFolders(waiting.folders)
    for (const call of waiting.calls) void calls.work(call, waiting.folders, { backend, signal })
  }

  /** Gives the time until the next pass. */
  async function pass(): Promise<number> {
    try {
      if (performance.now() - announcedAt >= hereEveryMs) await announce()
    } catch {
      return afterFailureMs // offline or refused
    }
    try {
      await takeCalls()
    } catch (error) {
      const isUnknown = error instanceof RpcError && error.code === 'NOT_FOUND'
      if (isUnknown && !signal.aborted) {
        announcedAt = -Infinity
        setFolders([])
      }
    }
    return live ? liveCatchUpMs : fallbackPollMs
  }

  while (!signal.aborted) {
    pause = new AbortController() // what is heard during the pass ends the pause after it
    asking = new AbortController()
    const timer = setTimeout(() => asking.abort(), giveUpAfterMs)
    const delay = await pass()
    clearTimeout(timer)
    await waitForRetry(delay, pause.signal)
  }
}
