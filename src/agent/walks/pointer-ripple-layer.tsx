import * as stylex from '@stylexjs/stylex'
import { useEffect, useRef } from 'react'
import { colorTokens, cornerTokens, dimensionTokens, strokeTokens } from '#design/tokens/tokens.stylex.ts'
import { CursorOverlay } from '#src/places/presence/cursor-overlay.tsx'
import type { FollowMode } from './follow-mode.ts'
import { useStore } from './use-store.ts'

/** Shows where a leader points and presses, above everything else on the page. */
export function PointerRippleLayer({ follow }: { readonly follow: FollowMode }) {
  const { followClicks, followCursorFeed } = follow
  const clicks = useStore(followClicks)
  const layer = useRef<HTMLDivElement>(null)
  useEffect(
    () =>
      followCursorFeed.subscribe(event => {
        if ('away' in event || !layer.current) return
        // What opens later lies above, until it is shown again.
        if (layer.current.matches(':popover-open')) layer.current.hidePopover()
        layer.current.showPopover()
      }),
    [followCursorFeed],
  )
  return (
    <div
      ref={layer}
      popover="manual"
      aria-hidden="true"
      data-agent-hidden=""
      data-follow-ignore=""
      {...stylex.props(styles.layer)}
    >
      <CursorOverlay feed={followCursorFeed} />
      {clicks.map(({ id, x, y }) => (
        <span key={id} {...stylex.props(styles.ripple, styles.at(`${x * 100}%`, `${y * 100}%`))} />
      ))}
    </div>
  )
}

const grow = stylex.keyframes({ from: { opacity: 1, scale: 0.4 }, to: { opacity: 0, scale: 1.8 } })

const styles = stylex.create({
  layer: {
    backgroundColor: 'transparent',
    borderStyle: 'none',
    height: '100%',
    inset: 0,
    margin: 0,
    maxHeight: 'none',
    maxWidth: 'none',
    overflow: 'hidden',
    padding: 0,
    pointerEvents: 'none',
    position: 'fixed',
    width: '100%',
  },
  ripple: {
    animationDuration: '550ms',
    animationFillMode: 'forwards',
    animationName: grow,
    animationTimingFunction: 'ease-out',
    borderColor: colorTokens.backgroundAccent,
    borderRadius: cornerTokens.cornerFull,
    borderStyle: 'solid',
    borderWidth: strokeTokens.widthOutline,
    height: dimensionTokens.heightMedium,
    position: 'absolute',
    translate: '-50% -50%',
    width: dimensionTokens.heightMedium,
  },
  at: (left: string, top: string) => ({ left, top }),
})
