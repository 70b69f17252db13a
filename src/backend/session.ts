import { RpcError } from '#frontend/live/rpc-error.ts'
import type { Fetch } from '#live/read-stream.ts'
import { defaultToaster } from '#kit/overlays/toast/toaster.ts'
import { waitForConnection } from '#live/try-again.ts'
import { onceAgreed } from '#src/lib/asked-first.ts'
import { endSession, fetchInSession, onSessionEnd } from '#src/lib/session-scope.ts'
import { createLiveRecordsStore } from '#src/store/create-live-records-store.ts'
import type { LiveRecordsStore } from '#src/store/live-records-store.ts'
import { accountEndpoints } from './account-endpoints.ts'
import { askInTime } from './ask-in-time.ts'
import { joinBackendPath } from './backend-address.ts'
import { hydrateFromBootstrap } from './hydration.ts'
import { sessionFetch } from './session-fetch.ts'
import { BootstrapSession, findSignedIn, type SignedIn } from './session-person.ts'
import { resetPatiently, signInPatiently, type AuthAdapter, type Provider } from './session-sign-in.ts'
import { createSessionState } from './session-state.ts'
import { storeOnDemand } from './session-store.ts'

const REMEMBERED_KEY = '__bootstrap_session__'
/** A view, since windows hear of each other's. */
const SIGNED_IN_VIEW = '__signed_in__'
const RETRY_MS = 5000

// What was under way fails with the session, and some of it says so.
onSessionEnd(() => setTimeout(() => defaultToaster.dismiss()))

export type BackendSessionOptions = {
  readonly fetch?: Fetch
  readonly persistence?: LiveRecordsStore
  readonly idbFactory?: IDBFactory
  /** Hears the backend's address whenever the session connects. */
  readonly onAddress?: (address: string) => void
}

/** Whether a person who was signed out should sign in again, or may go on as a new guest. */
export type SignedOutNotice = { readonly askSignIn: boolean }

export type BackendSession = ReturnType<typeof createBackendSession>

/** Knows for its page where the backend is and who is signed in, and keeps the local store in step with that. */
export function createBackendSession(options: BackendSessionOptions = {}) {
  const { fetch: request = fetchInSession, idbFactory, onAddress } = options
  const openStore = () => createLiveRecordsStore({ dbName: 'quorvex-app', idbFactory })
  const persistence = options.persistence ?? storeOnDemand(openStore)
  const { phase, person, setPerson, announce, setStreamDown, hooks } = createSessionState()

  let baseUrl = ''
  let connected: AuthAdapter | undefined
  let stopFollowing = () => {}
  let typedName: string | undefined
  let onSignedOut: ((notice: SignedOutNotice) => void) | undefined
  let pendingNotice: SignedOutNotice | undefined

  let remembering = Promise.resolve()
  let clearing: Promise<void> | undefined
  /** One search at a time finds out who is signed in; a newer one, a clear or a sign-out ends it. */
  let search = new AbortController()
  let searching = Promise.resolve()
  let checking: Promise<void> | undefined

  const ask = sessionFetch(request, () => baseUrl)

  const adapter = () => {
    if (!connected) throw new Error('The session isn’t connected yet')
    return connected
  }

  const reauth = () => {
    search.abort()
    search = new AbortController()
    return (searching = find(search.signal))
  }

  /**
   * A request was refused. It may have been sent for a session that ended meanwhile, and its answer must not sign out
   * whoever came since. So the backend is asked once more.
   */
  const notifyUnauthorized = () => {
    const isSigningOut = search.signal.aborted
    if (!person() || isSigningOut) return
    checking ??= reauth().finally(() => {
      checking = undefined
    })
  }

  /** Ends the session of the person who was signed in, so that nothing of theirs goes on under another name. */
  const leave = () => {
    endSession()
    // Not "signed out": the sign-in gate would start a new guest in the place of whoever comes.
    if (person()) announce('undecided')
  }

  /** Somebody has signed in. */
  const enter = async () => {
    search.abort()
    leave()
    if (person()) await empty()
    connected?.enter?.()
    await reauth()
  }

  const find = async (signal: AbortSignal): Promise<void> => {
    while (!signal.aborted) {
      const askedAt = Date.now()
      const found = await whoIsSignedIn(signal)
      await Promise.all([remembering, clearing])
      if (signal.aborted) break
      if (found === 'nobody') return clear(person() && { askSignIn: !person()?.isGuest })
      if (found === 'no answer') {
        await waitForConnection(RETRY_MS, askedAt, signal)
      } else {
        await inTurn(() => takeOver(found, signal))
        if (!signal.aborted) return
      }
    }
    // Callers that wait for this search get the outcome of the newer one that ended it.
    await (signal === search.signal ? clearing : searching)
  }

  const whoIsSignedIn = async (signal: AbortSignal): Promise<SignedIn | 'nobody' | 'no answer'> => {
    const askNow: Fetch = (path, init) => askInTime(inTime => ask(path, { ...init, signal: inTime }), { signal })
    try {
      if ((await connected?.signedIn?.()) === false) return 'nobody'
      return (await findSignedIn(askNow)) ?? 'nobody'
    } catch (error) {
      return error instanceof RpcError && error.status === 401 ? 'nobody' : 'no answer'
    }
  }

  const takeOver = async ({ person: next, answer, askedAt }: SignedIn, signal: AbortSignal) => {
    const isOther = (known: BootstrapSession | undefined) =>
      known && (known.authId !== next.authId || known.profileId !== next.profileId)
    const stored = await remembered()
    if (signal.aborted) return
    if (isOther(person())) leave()
    if (isOther(stored ?? person())) await empty()
    if (signal.aborted) return
    setPerson(next)
    await Promise.all([
      persistence.setMeta(REMEMBERED_KEY, next).catch(report),
      hydrateFromBootstrap(persistence, answer, askedAt),
    ])
    if (signal.aborted) return
    announce('signed-in')
    persistence.setView(SIGNED_IN_VIEW, next.profileId).catch(report)
  }

  const remembered = async () => {
    const row = await persistence.getMeta(REMEMBERED_KEY).catch(report)
    return BootstrapSession.safeParse(row?.value).data
  }

  /** Shows the person of the last time until the backend has answered. */
  const remember = async () => {
    // Screens draw from the cached views at once, so they are read first.
    const [last] = await Promise.all([remembered(), persistence.loadViews().catch(report)])
    if (phase() !== 'remembering') return
    setPerson(last)
    announce(last ? 'signed-in' : 'undecided')
  }

  const empty = async () => {
    endSession()
    setPerson(undefined)
    // The page is signed out all the same: the next person's data replaces what is left.
    await persistence.clearAll().catch(report)
  }

  const clear = (notice?: SignedOutNotice): Promise<void> => {
    const run = async () => {
      await empty()
      clearing = undefined
      if (notice) tellSignedOut(notice)
      announce('signed-out')
    }
    if (clearing) return clearing
    search.abort()
    return (clearing = run())
  }

  const tellSignedOut = (notice: SignedOutNotice) => {
    if (onSignedOut) onSignedOut(notice)
    else pendingNotice = notice
  }

  return {
    ...hooks,
    ...accountEndpoints({ baseUrl: () => baseUrl, isGuest: () => person()?.isGuest === true, fetch: request, reauth }),
    persistence,
    notifyUnauthorized,
    setStreamDown,
    enter,
    reauth,
    backendUrl: (path: string) => joinBackendPath(baseUrl, path),
    currentProfileId: () => person()?.profileId,

    connect(address: string, authAdapter: AuthAdapter) {
      baseUrl = address.replace(/\/$/, '')
      onAddress?.(baseUrl)
      connected = authAdapter
      setStreamDown(false)
      stopFollowing()
      const stops = [
        // Another window wiped the store that both share: somebody signed out there, or in.
        persistence.subscribeClear(() => {
          if (!person()) return
          leave()
          void reauth()
        }),
        persistence.subscribeView(SIGNED_IN_VIEW, ({ type }) => {
          if (type === 'upsert' && phase() === 'signed-out') void reauth()
        }),
      ]
      stopFollowing = () => stops.forEach(stop => stop())
      if (phase() === 'undecided') announce('remembering')
      remembering = remember()
      authAdapter.enter?.()
      void reauth()
    },

    /** A notice from before there was a handler is handed over at once. */
    setUnauthorizedHandler(handler?: (notice: SignedOutNotice) => void) {
      onSignedOut = handler
      if (!handler || !pendingNotice) return
      handler(pendingNotice)
      pendingNotice = undefined
    },

    async signIn(email: string, password: string, create: boolean, name?: string) {
      await signInPatiently(adapter(), email, password, create, name)
      if (create) typedName = name
      await enter()
    },
    signInWith: (provider: Provider) => adapter().signInWith(provider),
    sendResetCode: (email: string) => adapter().sendResetCode(email),
    async resetWithEmailCode(email: string, code: string, password: string) {
      await resetPatiently(adapter(), email, code, password)
      await enter()
    },
    async startGuest() {
      await adapter().guest()
      await enter()
    },

    signOut: () =>
      onceAgreed('Signs you out', async () => {
        search.abort()
        pendingNotice = undefined
        try {
          await adapter().signOut()
        } catch (error) {
          void reauth()
          throw error
        }
        await clear()
        setStreamDown(false)
      }),

    /** The name typed while an account was created, handed out once. */
    takeTypedName() {
      const name = typedName
      typedName = undefined
      return name
    },
  }
}

/**
 * One window at a time, so that each sees whom the others let in. Pages whose address isn't secure have no locks to
 * wait for each other.
 */
const inTurn = (work: () => Promise<void>) =>
  'locks' in navigator ? navigator.locks.request('take over', work) : work()

const report = (error: unknown) => console.error('The local store failed; the page goes on without it', error)
