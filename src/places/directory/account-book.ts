import { isRecord } from '#core/json-schema.ts'
import { fillTopic } from '#core/topics.ts'
import { viewId } from '#core/stable-json.ts'
import type { ModuleClient } from '#frontend/live/module-client.ts'
import { account } from '#modules/account/contract.ts'
import { Account } from '#modules/account/data.ts'
import { callContract, currentProfileId } from '#src/backend/backend.ts'
import type { ModulesConnection } from '#src/backend/modules/modules-live.tsx'
import type { Stop } from '#src/lib/listeners.ts'
import { payloadOf } from '#src/records/event-topics.ts'
import { createFollowers } from '#src/records/followers.ts'
import { repeatedRead } from '#src/records/repeated-read.ts'
import { topicMultiplexer } from '#src/records/topic-multiplexer.ts'
import type { AccountsById } from './direct-chat.ts'

export type AccountLookup = {
  /** As far as they are known by now. */
  readonly accounts: AccountsById
  /** Nothing more is on its way. */
  readonly isSettled: boolean
}

type AccountBook = {
  readonly lookUp: (ids: readonly string[]) => {
    readonly subscribe: (listener: () => void) => Stop
    readonly getSnapshot: () => AccountLookup
  }
}

const books = new WeakMap<ModuleClient, AccountBook>()

/** The accounts that a page shows: each is read once for all, and again when its person has changed it. */
export function accountBook(connection: ModulesConnection): AccountBook {
  const known = books.get(connection.client) ?? openBook(connection)
  books.set(connection.client, known)
  return known
}

function openBook({ client, transport, persistence }: ModulesConnection): AccountBook {
  const accounts = new Map<string, Account | undefined>()
  /** How many ask for it now. */
  const wanted = new Map<string, number>()
  const answered = new Set<string>()
  /** By which read each is known, or will be. News of somebody takes theirs away. */
  const current = new Map<string, number>()
  let reads = 0
  const due = new Set<string>()
  let version = 0

  function ask(ids: Iterable<string>) {
    const isAsking = due.size > 0
    for (const id of ids) if (!current.has(id)) due.add(id)
    if (!isAsking && due.size > 0) queueMicrotask(() => void readDue())
  }

  async function readDue() {
    const ids = [...due]
    due.clear()
    const read = ++reads
    for (const id of ids) current.set(id, read)
    const isLatest = (id: string) => current.get(id) === read
    try {
      const found = new Map((await lookUpAccounts(client, ids)).map(one => [one.id, one]))
      for (const id of ids) if (isLatest(id)) accounts.set(id, found.get(id))
      void remember([...found.values()])
      repeats.answered()
      ask(wanted.keys()) // those that an earlier read didn't bring
    } catch (error) {
      for (const id of ids) if (isLatest(id)) current.delete(id)
      if (followers.isServed()) repeats.tryLater(error)
    }
    for (const id of ids) answered.add(id)
    version++
    followers.tell()
  }

  const readAgain = () => {
    current.clear()
    ask(wanted.keys())
  }
  const repeats = repeatedRead(() => ask(wanted.keys()))

  const hear = (item: unknown) => {
    const news = payloadOf(item)
    if (!isRecord(news) || typeof news.id !== 'string') return
    current.delete(news.id)
    if (wanted.has(news.id)) ask([news.id])
  }
  const followers = createFollowers(() => {
    const topic = fillTopic('accounts:{id}', { id: currentProfileId() })
    const stop = topicMultiplexer(transport)([{ topic, handle: hear }], readAgain)
    return () => {
      stop()
      repeats.stop()
      current.clear()
    }
  })

  const accountView = (id: string) => viewId(account.name, 'get', { id })
  /** Names and faces are there at once the next time, also after a restart. */
  const remember = (found: readonly Account[]) =>
    persistence
      .setViews(found.map(data => ({ id: accountView(data.id), data })))
      .catch((error: unknown) => console.error('Accounts weren’t stored', error))
  const recall = (id: string) => {
    if (!accounts.has(id)) accounts.set(id, Account.safeParse(persistence.getCachedView(accountView(id))?.data).data)
    return accounts.get(id)
  }

  return {
    lookUp(ids) {
      let seen = -1
      let shown: AccountLookup = { accounts: new Map(), isSettled: ids.length === 0 }
      return {
        subscribe(listener) {
          for (const id of ids) wanted.set(id, (wanted.get(id) ?? 0) + 1)
          const stop = followers.subscribe(listener)
          ask(ids)
          return () => {
            stop()
            for (const id of ids) {
              const others = (wanted.get(id) ?? 0) - 1
              if (others > 0) wanted.set(id, others)
              else wanted.delete(id)
            }
          }
        },
        getSnapshot() {
          if (seen === version) return shown
          seen = version
          const found = new Map(
            ids.flatMap(id => {
              const one = recall(id)
              return one ? [[id, one]] : []
            }),
          )
          const isSettled = ids.every(id => answered.has(id) || found.has(id))
          const isSame = found.size === shown.accounts.size && ids.every(id => found.get(id) === shown.accounts.get(id))
          if (!isSame || isSettled !== shown.isSettled) shown = { accounts: isSame ? shown.accounts : found, isSettled }
          return shown
        },
      }
    },
  }
}

/** The most that one call answers. */
const BATCH = 200

/** In the order of the ids, without those that nobody has. */
async function lookUpAccounts(client: ModuleClient, ids: readonly string[]): Promise<Account[]> {
  const found: Account[] = []
  for (let start = 0; start < ids.length; start += BATCH) {
    found.push(...(await callContract(client, account, 'lookupMany', { ids: ids.slice(start, start + BATCH) })))
  }
  return found
}
