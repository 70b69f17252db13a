import type { Stop } from '#src/lib/listeners.ts'
import { followHost, isSharing } from './follow-host.ts'
import { ToLeader } from './follow-messages.ts'
import { openFollowSocket } from './follow-socket.ts'
import type { Follower } from './follow-stores.ts'
import { captureFollowScrolls } from './scroll-areas.ts'
import { sharePage } from './share-page.ts'

const loadPageView = () => import('./page-view.ts')

type Sharing = { readonly view?: Awaited<ReturnType<typeof loadPageView>>; readonly stop: Stop }
type LeaderOptions = {
  /** "user:" or "bot:" and the id. */
  readonly target: string
  /** The name of the bot that leads here. */
  readonly botName?: string
  readonly step?: string
  readonly onFollowers?: (followers: readonly Follower[]) => void
}

export type FollowLeader = ReturnType<typeof openFollowLeader>

/** Shows this page to whoever follows, for as long as anybody does. */
export function openFollowLeader({ target, botName, step: firstStep, onFollowers }: LeaderOptions) {
  const isBot = botName !== undefined
  const bot = isBot ? { botName } : {}
  let sharing: Sharing | undefined
  let seq = 0
  let step = firstStep
  const label = () => (step === undefined ? {} : { step })

  const claim = () => socket.send({ type: 'follow.claim', ...bot, ...label() })
  const stopSharing = () => {
    sharing?.stop()
    sharing = undefined
  }

  function share() {
    if (sharing) return sendSnapshot()
    const loading: Sharing = { stop: () => {} }
    sharing = loading
    const begin = (view: NonNullable<Sharing['view']>) => {
      if (sharing !== loading) return
      sharing = { view, stop: watch(view) }
      sendSnapshot()
    }
    loadPageView().then(begin, error => {
      if (sharing === loading) sharing = undefined // whoever follows next tries again
      reportError(error)
    })
  }

  const watch = (view: NonNullable<Sharing['view']>) =>
    sharePage({
      view,
      isBot,
      onPoint: ({ x, y }, isClick) =>
        socket.send({
          type: 'follow.cursor',
          x,
          y,
          ...(isClick && { click: true }),
          ...(isBot && { bot: true, name: botName }),
        }),
      onScroll: scroll => socket.send({ type: 'follow.scroll', scroll }),
      onUi: change => socket.send({ type: 'follow.ui', seq: ++seq, change }),
      onFocus: claim,
    })

  function sendSnapshot() {
    const host = followHost()
    if (!host || !sharing?.view || !socket.isOpen()) return
    const place = host.getPlace()
    const shown = isSharing()
      ? {
          route: host.getRoute(),
          layout: host.getLayout(),
          ui: sharing.view.captureUi(),
          scroll: captureFollowScrolls(),
        }
      : { route: '', layout: {}, ui: [] }
    socket.send({ type: 'follow.snapshot', seq: ++seq, place, ...shown, ...label() })
  }

  const query = isBot ? new URLSearchParams({ role: 'leader', botName }) : undefined
  const socket = openFollowSocket(target, query, {
    onOpen: () => isBot && claim(),
    onMessage(said) {
      const { data: message } = ToLeader.safeParse(said)
      if (message?.type === 'follow.followers') {
        onFollowers?.(message.followers)
        if (message.followers.length > 0) share()
        else stopSharing()
      } else if (message) share()
    },
    onLost: stopSharing,
  })

  return {
    sendSnapshot,
    sendLayout() {
      const host = followHost()
      if (host && sharing && isSharing()) socket.send({ type: 'follow.layout', seq: ++seq, layout: host.getLayout() })
    },
    setStep(next: string | undefined) {
      step = next
      sendSnapshot()
    },
    kick: (followerId?: string) =>
      socket.send({ type: 'follow.kick', ...(followerId !== undefined && { followerId }) }),
    close() {
      stopSharing()
      onFollowers?.([])
      socket.close(isBot ? { type: 'follow.release' } : undefined)
    },
  }
}
