import { useEffect, useEffectEvent } from 'react'
import { useRouter } from '@tanstack/react-router'
import { defaultToaster } from '#kit/overlays/toast/toaster.ts'
import { isApplyingFollow } from '#src/agent/following/applying.ts'
import { setFollowHost } from '#src/agent/following/follow-host.ts'
import { setFollowUrl } from '#src/agent/following/follow-socket.ts'
import { markFollowDrifted, markFollowMoved, onFollowEnd } from '#src/agent/following/following.ts'
import { openedItems } from '#src/agent/following/opened-items.ts'
import { followMe, sendFollowLayout, sendFollowSnapshot } from '#src/agent/following/leading.ts'
import { backendUrl } from '#src/backend/backend.ts'
import { subscribePreferences } from '#src/host/preferences/preferences.ts'
import { lookUp } from '#src/lib/look-up.ts'
import { onPanesChosen } from '../workspace/panes.ts'
import { pageFollowHost, type SidePanes } from './page-follow-host.ts'

const endings: Readonly<Record<string, (name: string) => string>> = {
  stopped_by_leader: name => `${name} stopped sharing their view.`,
  walk_ended: name => `${name} finished the walkthrough.`,
  forbidden: name => `You can’t follow ${name} right now.`,
}

const SCROLL_KEY = /^(?:Page.*|Arrow.*|Home|End| )$/
/** How long after a turn of the wheel the page still scrolls by it. */
const SCROLL_MS = 500

const BARS = '[data-slot="follow-bar"], [data-slot="followers-pill"]'

/** Shows the workspace to those who follow the person, and notices when the person leaves whom they follow. */
export function FollowSync({ meId, ...sidePanes }: SidePanes & { readonly meId: string }) {
  const router = useRouter()
  const { pinsFor, threadsFor, dialog } = sidePanes
  const latestPanes = useEffectEvent(() => sidePanes)

  useEffect(() => {
    setFollowUrl(backendUrl)
    return followMe(meId)
  }, [meId])

  useEffect(() => {
    const end = new AbortController()
    const { signal } = end
    const onChanged = (markDrifted: () => void, tellFollowers: () => void) => () => {
      if (isApplyingFollow()) return
      markDrifted()
      tellFollowers()
    }
    const onHand = ({ isTrusted, target }: Event) => {
      if (isTrusted && !(target instanceof Element && target.closest(BARS))) markFollowDrifted()
    }
    // Pages scroll by themselves too, such as to a new message.
    let scrolledByHandAt = -Infinity
    const onScrollInput = (event: Event) => {
      if (!(event instanceof KeyboardEvent) || SCROLL_KEY.test(event.key)) scrolledByHandAt = event.timeStamp
    }
    const onScroll = (event: Event) => {
      if (event.timeStamp - scrolledByHandAt < SCROLL_MS) onHand(event)
    }
    const stops = [
      setFollowHost(pageFollowHost(router, () => latestPanes())),
      router.subscribe('onResolved', onChanged(markFollowMoved, sendFollowSnapshot)),
      subscribePreferences(onChanged(markFollowDrifted, sendFollowLayout)),
      onPanesChosen(sendFollowLayout),
      openedItems.subscribe(sendFollowLayout),
      onFollowEnd(({ name, reason }) => {
        const text = lookUp(endings, reason)?.(name)
        if (text) defaultToaster(text)
      }),
    ]
    window.addEventListener('pointerdown', onHand, { capture: true, signal })
    for (const input of ['wheel', 'touchmove', 'keydown']) {
      window.addEventListener(input, onScrollInput, { capture: true, passive: true, signal })
    }
    document.addEventListener('scroll', onScroll, { capture: true, passive: true, signal })
    return () => {
      end.abort()
      stops.forEach(stop => stop())
    }
  }, [router])

  useEffect(sendFollowLayout, [pinsFor, threadsFor, dialog])
  return null
}
