import { isRecord } from '#core/json-schema.ts'
import { fillTopic } from '#core/topics.ts'
import { viewId } from '#core/stable-json.ts'
import type { ModuleClient } from '#frontend/live/module-client.ts'
import { account } from '#modules/account/contract.ts'
import { Account } from '#modules/account/data.ts'
import { callContract, currentProfileId } from '#src/backend/backend.ts'
import { onceAfter } from '#src/backend/clocks.ts'
import type { ModulesConnection } from '#src/backend/modules/modules-live.tsx'
import type { Stop } from '#src/lib/listeners.ts'
import { type Book, openBook } from '#src/records/book.ts'
import { payloadOf } from '#src/records/event-topics.ts'
import { topicMultiplexer } from '#src/records/topic-multiplexer.ts'

const books = new WeakMap<ModuleClient, Book<Account>>()

/** The accounts that a page shows. */
export function accountBook(connection: ModulesConnection): Book<Account> {
  const known = books.get(connection.client) ?? openAccounts(connection)
  books.set(connection.client, known)
  return known
}

function openAccounts({ client, transport, persistence }: ModulesConnection): Book<Account> {
  const accountView = (id: string) => viewId(account.name, 'get', { id })
  /** Names and faces are there at once the next time, also after a restart. */
  const remember = (found: readonly Account[]) =>
    persistence
      .setViews(found.map(data => ({ id: accountView(data.id), data })))
      .catch((error: unknown) => console.error('Accounts weren’t stored', error))

  /** Each waits for the end of a person's status, of which nobody tells. */
  const waits = new Map<string, Stop>()
  let endStatus: (id: string) => void = () => {}
  const awaitEnds = (found: readonly Account[]) => {
    for (const { id, customUntil } of found) {
      waits.get(id)?.()
      if (customUntil)
        waits.set(
          id,
          onceAfter(Date.parse(customUntil), () => endStatus(id)),
        )
    }
  }

  return openBook({
    async read(ids) {
      const found = await lookUpAccounts(client, ids)
      void remember(found)
      awaitEnds(found)
      return new Map(found.map(one => [one.id, one]))
    },
    recall: id => Account.safeParse(persistence.getCachedView(accountView(id))?.data).data,
    follow({ hasChanged, readAgain }) {
      endStatus = hasChanged
      const handle = (item: unknown) => {
        const news = payloadOf(item)
        if (isRecord(news) && typeof news.id === 'string') hasChanged(news.id)
      }
      const topic = fillTopic('accounts:{id}', { id: currentProfileId() })
      const stop = topicMultiplexer(transport)([{ topic, handle }], readAgain)
      return () => {
        stop()
        for (const stopWaiting of waits.values()) stopWaiting()
      }
    },
  })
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
