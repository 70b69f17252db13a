import { callContract } from '#frontend/live/contract-call.ts'
import { createModuleClient } from '#frontend/live/module-client.ts'
import { RpcError } from '#frontend/live/rpc-error.ts'
import { followDurableJsonStream } from '#live/durable-json-stream.ts'
import { decorrelatedJitter, INITIAL_RETRY_MS, waitForRetry } from '#live/retry.ts'
import { account } from '#modules/account/contract.ts'
import { fromBackend, signedInUser } from '#src/lib/session-answer.ts'
import { createNewsFilter } from './cloud/news-filter.ts'
import { readUnreadPlaces, type NewMessageNotice, type UnreadRoom } from './cloud/unread-places.ts'
import type { DesktopSession } from './session.ts'

type CloudOptions = {
  readonly backend: string
  readonly session: Pick<DesktopSession, 'account' | 'token'>
  /** Hears null when nobody is signed in, or nothing is known yet. */
  readonly onUnread: (rooms: readonly UnreadRoom[] | null) => void
  readonly onNew: (notice: NewMessageNotice) => void
}

/** A burst of changes costs one look. */
const SETTLE_MS = 150
/** After this a connection counts as lost, as after the computer slept. */
const ANSWER_MS = 30_000
/** The longest that a timer can wait. */
const UNTIL_CHANGE = 2 ** 31 - 1

/** Keeps an eye on where the signed-in person has something unread. Windows aren't needed for it. */
export function connectCloud(options: CloudOptions): { close(): void } {
  const { account: signIns } = options.session
  let person = new AbortController()

  function changePerson() {
    person.abort()
    person = new AbortController()
    options.onUnread(null)
    void watch(options, person.signal)
  }
  signIns.on('change', changePerson)
  changePerson()

  return {
    close() {
      signIns.off('change', changePerson)
      person.abort()
    },
  }
}

/** Looks again after every change of the person's stream, and soon after a look that failed. */
async function watch({ backend, session, onUnread, onNew }: CloudOptions, signal: AbortSignal): Promise<void> {
  const pickNews = createNewsFilter()
  let isFollowed = false
  let refusedFor = INITIAL_RETRY_MS
  let change = new AbortController()
  const wake = () => change.abort()
  signal.addEventListener('abort', wake)

  const send = async (url: string, request: RequestInit) =>
    fromBackend(await fetch(url, { ...request, signal: AbortSignal.any([signal, AbortSignal.timeout(ANSWER_MS)]) }))

  /** A session that has ended elsewhere leaves nothing unread. But a service that is being deployed refuses good ones, too. */
  const failed = (error: unknown) => {
    if (error instanceof RpcError && error.status === 401 && !signal.aborted) onUnread(null)
    return false
  }

  async function look(token: string) {
    const client = createModuleClient({ baseUrl: backend, token, fetch: send })
    const { rooms, notices } = await readUnreadPlaces(client)
    if (signal.aborted) return
    onUnread(rooms)
    for (const notice of pickNews(notices)) onNew(notice)
    if (isFollowed) return

    const headers = { Authorization: `Bearer ${token}` }
    const user = await signedInUser(await send(`${backend}/api/auth/get-session`, { headers }))
    const person = user && (await callContract(client, account, 'lookup', { authId: user.id }))
    if (!person) throw new Error('The backend doesn’t know this person yet')
    isFollowed = true
    void followDurableJsonStream({
      url: `${backend}/streams/user/${encodeURIComponent(person.id)}`,
      headers,
      signal,
      initialState: 0,
      reduce: changes => changes + 1,
      onState: wake,
      onRefused() {
        isFollowed = false
        refusedFor = decorrelatedJitter(refusedFor)
        void waitForRetry(refusedFor, signal).then(wake)
      },
    })
  }

  let delay = INITIAL_RETRY_MS
  while (!signal.aborted) {
    change = new AbortController() // what changes during the look ends the pause after it
    const token = await session.token()
    const isDone = token !== null && (await look(token).then(succeeded, failed))
    delay = isDone ? INITIAL_RETRY_MS : decorrelatedJitter(delay)
    await waitForRetry(isDone ? UNTIL_CHANGE : delay, change.signal)
    await waitForRetry(SETTLE_MS, signal)
  }
}

const succeeded = () => true
