import { createListeners } from '#src/lib/listeners.ts'
import { onSessionEnd } from '#src/lib/session-scope.ts'
import { applyFollow, isApplyingFollow } from './applying.ts'
import { followHost } from './follow-host.ts'
import { type FollowLayout, ToFollower } from './follow-messages.ts'
import { openFollowSocket } from './follow-socket.ts'
import { type FollowingState, followingState, showFollowClick, tellFollowCursor } from './follow-stores.ts'
import { createShownView } from './shown-view.ts'

/** Why the relay ends a connection for good. */
const ENDS: Readonly<Record<number, string>> = { 4000: 'stopped_by_leader', 4001: 'forbidden', 4003: 'forbidden' }

export type FollowTarget = Pick<FollowingState, 'kind' | 'id' | 'name'>
type OwnPage = { readonly route: string; readonly layout: FollowLayout }
type Following = {
  readonly target: string
  /** How the page was before anybody was followed. */
  readonly own: OwnPage | undefined
  /** Where the leader is. */
  readonly route: () => string | undefined
  readonly resync: () => void
  readonly stop: (restores: boolean) => void
}

let current: Following | undefined
const endings = createListeners<[{ readonly name: string; readonly reason: string }]>()

/** Hears when the leader ends it, or the backend. */
export const onFollowEnd = endings.add

/** Shows on this page what somebody else sees, and what they do. */
export function startFollowing(leader: FollowTarget): void {
  const target = `${leader.kind}:${leader.id}`
  if (current?.target === target) return current.resync()
  const host = followHost()
  const own = current ? current.own : host && { route: host.getRoute(), layout: host.getLayout() }
  current?.stop(false)
  current = follow(leader, target, own)
}

export const stopFollowing = (): void => current?.stop(true)
onSessionEnd(() => current?.stop(false))
export const resyncFollowing = (): void => current?.resync()

/** The person looks at something else than the leader. */
export function markFollowDrifted(): void {
  const state = followingState.get()
  if (state?.status === 'live' && !state.drifted && !isApplyingFollow()) followingState.set({ ...state, drifted: true })
}

/** The page has come somewhere, maybe only now to where it was led. */
export function markFollowMoved(): void {
  if (current?.route() !== followHost()?.getRoute()) markFollowDrifted()
}

function follow({ kind, id, name }: FollowTarget, target: string, own: OwnPage | undefined): Following {
  let isStopped = false
  let cursorId: string | undefined
  const state = () => followingState.get() ?? { target, kind, id, name, status: 'connecting', drifted: false }
  const update = (change: Partial<FollowingState>) => followingState.set({ ...state(), ...change })
  const removeCursor = () => {
    if (cursorId !== undefined) tellFollowCursor({ id: cursorId, away: true })
    cursorId = undefined
  }

  const view = createShownView({
    isDrifted: () => state().drifted,
    onShow: ({ leaderName = state().name, step }) => update({ status: 'live', drifted: false, name: leaderName, step }),
    askForSnapshot() {
      update({ drifted: false })
      socket.send({ type: 'follow.resync' })
    },
  })

  const stop = (restores: boolean) => {
    if (isStopped) return
    isStopped = true
    view.drop()
    removeCursor()
    socket.close()
    current = undefined
    followingState.set(null)
    const host = followHost()
    if (restores && own && host) applyFollow(() => host.restoreLayout(layoutHere(own, host.getRoute())))
  }
  const end = (reason: string) => {
    const { name: leader } = state()
    stop(true)
    endings.tell({ name: leader, reason })
  }

  function hear(message: ToFollower) {
    switch (message.type) {
      case 'follow.status': {
        const { live, leaderName = state().name, step } = message
        const away = kind === 'bot' ? 'waiting' : 'offline'
        if (!live) removeCursor()
        return update({ name: leaderName, status: live ? 'live' : away, step })
      }
      case 'follow.private':
        view.drop()
        if (state().status === 'live' && !state().drifted) view.closeOverlays()
        removeCursor()
        return update({ status: 'private', drifted: false, name: message.leaderName ?? state().name })
      case 'follow.ended':
        return end(message.reason)
      case 'follow.cursor': {
        const { name: leader = state().name, x, y, bot = false } = message
        cursorId = message.id
        tellFollowCursor({ id: cursorId, name: leader, x, y, bot, at: performance.now() })
        return message.click ? showFollowClick({ x, y, bot }) : undefined
      }
      default:
        return view.take(message)
    }
  }

  followingState.set({ target, kind, id, name, status: 'connecting', drifted: false })
  const socket = openFollowSocket(target, undefined, {
    onMessage(said) {
      const { data: message } = ToFollower.safeParse(said)
      if (message) hear(message)
    },
    onLost(code) {
      const reason = ENDS[code]
      if (reason) return end(reason)
      removeCursor()
      update({ status: 'connecting' })
    },
  })
  return { target, own, route: view.route, resync: view.showAgain, stop }
}

/** What was open elsewhere must not come up by itself when the person goes back there. */
function layoutHere({ route, layout }: OwnPage, here: string): FollowLayout {
  const { openedItems, ...frame } = layout
  return openedItems && route === here ? layout : frame
}
