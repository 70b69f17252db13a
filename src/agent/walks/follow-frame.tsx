import * as stylex from '@stylexjs/stylex'
import { Presence, PresenceItem } from '#design/motion/presence.tsx'
import { layerOrderTokens } from '#design/tokens/component-tokens.stylex.ts'
import { colorTokens, spaceTokens, strokeTokens } from '#design/tokens/tokens.stylex.ts'
import { followers, followingState } from '../following/follow-stores.ts'
import { stopFollowing } from '../following/following.ts'
import { botScreenSessions } from '../screen-tool/screen-stores.ts'
import { BotWalkBar } from './bot-walk-bar.tsx'
import { currentWalk, isLive } from './current-walk.ts'
import { FollowBar } from './follow-bar.tsx'
import { FollowersPill } from './followers-pill.tsx'
import { PointerRippleLayer } from './pointer-ripple-layer.tsx'
import { useStopFollowingByKey, useStopWalksByHand } from './stop-by-hand.ts'
import { useStore } from '#src/lib/use-store.ts'

/** Shows around the window that somebody leads, and at its top who. */
export function FollowFrame() {
  const walk = currentWalk(useStore(botScreenSessions))
  const following = useStore(followingState)
  const own = useStore(followers)
  const isWalking = walk !== undefined && isLive(walk)
  useStopWalksByHand(isWalking)
  useStopFollowingByKey(following !== null, stopFollowing)
  return (
    <>
      <Presence>
        {(following || isWalking) && (
          <PresenceItem
            key="frame"
            preset="fade"
            data-slot="follow-frame"
            data-agent-hidden=""
            data-follow-ignore=""
            aria-hidden="true"
            {...stylex.props(styles.frame)}
          />
        )}
      </Presence>
      <div {...stylex.props(styles.bars)}>
        <Presence>
          {walk && <BotWalkBar key="walk" walk={walk} />}
          {following && <FollowBar key={following.target} following={following} />}
          {own.length > 0 && <FollowersPill key="followers" followers={own} />}
        </Presence>
      </div>
      <PointerRippleLayer />
    </>
  )
}

const styles = stylex.create({
  frame: {
    borderColor: colorTokens.borderAccent,
    borderStyle: 'solid',
    borderWidth: strokeTokens.widthOutline,
    inset: 0,
    pointerEvents: 'none',
    position: 'fixed',
    zIndex: layerOrderTokens.chrome,
  },
  bars: {
    alignItems: 'start',
    display: 'flex',
    flexWrap: 'wrap',
    gap: spaceTokens.size2,
    insetBlockStart: spaceTokens.size2,
    insetInline: spaceTokens.size4,
    justifyContent: 'center',
    pointerEvents: 'none',
    position: 'fixed',
    zIndex: layerOrderTokens.chrome,
  },
})
