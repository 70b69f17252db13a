import { createQueue } from '#src/lib/in-turn.ts'
import { applyFollow, applyFollowLate } from './applying.ts'
import { followHost } from './follow-host.ts'
import type { FollowSnapshot, FollowUiEntry, ToFollower } from './follow-messages.ts'
import { applyFollowScroll } from './scroll-areas.ts'

const loadPageView = () => import('./page-view.ts')

const SNAPSHOT_GRACE_MS = 350
/** A page that has just come needs time until everything is there. */
const RETRY_MS = [120, 350, 750]
const CHANGE_RETRY_MS = 150

type ViewMessage = Extract<ToFollower, { type: `follow.${'snapshot' | 'layout' | 'ui' | 'scroll'}` }>
type ViewOptions = {
  readonly isDrifted: () => boolean
  /** The page is about to show the whole view. */
  readonly onShow: (snapshot: FollowSnapshot) => void
  readonly askForSnapshot: () => void
}

/** Keeps what a leader shows, and shows it on this page, one message after the other. */
export function createShownView({ isDrifted, onShow, askForSnapshot }: ViewOptions) {
  const enqueue = createQueue()
  let view: FollowSnapshot | undefined
  /** Ends what belongs to an older view. */
  let applying = new AbortController()
  /** Ends all that waits. */
  let waiting = new AbortController()

  const later = (work: () => Promise<void> | void) => {
    const { signal } = waiting
    enqueue(async () => {
      if (!signal.aborted) await work()
    }).catch(reportError)
  }
  const replace = (next: FollowSnapshot) => (view = next)

  async function show(snapshot: FollowSnapshot) {
    applying.abort()
    applying = new AbortController()
    const { signal } = applying
    replace(snapshot)
    onShow(snapshot)
    let left: readonly FollowUiEntry[] = snapshot.ui
    const takeOver = async () => {
      const { applyUi } = await loadPageView()
      // Overlays that aren't among the entries are closed, and what has changed since counts no more.
      const entries = view?.ui.filter(entry => entry.key === 'open' || left.includes(entry)) ?? []
      left = await applyUi(entries, signal, Boolean(view?.layout.dialog))
      if (!signal.aborted) scrollAll()
    }
    await applyFollowLate(async () => {
      const host = followHost()
      if (host && snapshot.route && snapshot.route !== host.getRoute()) host.navigate(snapshot.route)
      host?.applyLayout(snapshot.layout)
      await takeOver()
    }, SNAPSHOT_GRACE_MS)
    if (left.length === 0) return
    for (const wait of RETRY_MS) {
      const again = () => later(() => (signal.aborted || left.length === 0 ? undefined : applyFollowLate(takeOver)))
      const timer = setTimeout(again, wait)
      signal.addEventListener('abort', () => clearTimeout(timer))
    }
  }
  const scrollAll = () => view?.scroll.forEach(applyFollowScroll)

  async function showAgain() {
    if (view) await show(view)
    else askForSnapshot()
  }

  async function take(message: ViewMessage) {
    if (message.type === 'follow.snapshot') return show(message)
    if (view) replace(changed(view, message))
    if (isDrifted()) await showAgain()
    const { signal } = applying
    switch (message.type) {
      case 'follow.layout':
        return applyFollow(() => followHost()?.applyLayout(message.layout))
      case 'follow.scroll':
        return applyFollow(() => void applyFollowScroll(message.scroll))
      case 'follow.ui': {
        const { applyChange } = await loadPageView()
        const apply = async () => {
          let hasTaken = false
          await applyFollowLate(async () => void (hasTaken = await applyChange(message.change, signal)))
          return hasTaken
        }
        if (await apply()) return undefined
        await new Promise(resolve => setTimeout(resolve, CHANGE_RETRY_MS))
        if (!signal.aborted) await apply()
      }
    }
    return undefined
  }

  const drop = () => {
    applying.abort()
    waiting.abort()
    waiting = new AbortController()
  }
  return {
    route: () => view?.route,
    take: (message: ViewMessage) => later(() => take(message)),
    /** Shows the whole view as it is by now. */
    showAgain: () => later(showAgain),
    /** Forgets what hasn't been shown yet. */
    drop,
    /** Such as the menu by which the leader went where nobody follows. */
    closeOverlays() {
      const { signal } = waiting
      const close = async () => {
        const { closeOverlays } = await loadPageView()
        await closeOverlays(signal)
      }
      later(() => applyFollowLate(close))
    },
  }
}

const identity = ({ component, label, section, row, key }: FollowUiEntry) =>
  JSON.stringify([component, label, section, row, key])

function changed(view: FollowSnapshot, message: Exclude<ViewMessage, FollowSnapshot>): FollowSnapshot {
  switch (message.type) {
    case 'follow.layout':
      return { ...view, layout: { ...view.layout, ...message.layout } }
    case 'follow.ui': {
      const { change } = message
      return { ...view, ui: [...view.ui.filter(entry => identity(entry) !== identity(change)), change] }
    }
    case 'follow.scroll': {
      const { scroll } = message
      return { ...view, scroll: [...view.scroll.filter(({ target }) => target !== scroll.target), scroll] }
    }
  }
}
