import * as stylex from '@stylexjs/stylex'
import { colorTokens, cornerTokens, dimensionTokens, strokeTokens } from '#design/tokens/tokens.stylex.ts'
import { CursorOverlay } from '#src/places/presence/cursor-overlay.tsx'
import { followClicks, followCursorFeed } from '../following/follow-stores.ts'
import { useStore } from '#src/lib/use-store.ts'

/** Shows where a leader points and presses, above everything else on the page. */
export function PointerRippleLayer() {
  const clicks = useStore(followClicks)
  return (
    <CursorOverlay feed={followCursorFeed} viewport>
      {clicks.map(({ id, x, y }) => (
        <span key={id} {...stylex.props(styles.ripple, styles.at(`${x * 100}%`, `${y * 100}%`))} />
      ))}
    </CursorOverlay>
  )
}

const grow = stylex.keyframes({ from: { opacity: 1, scale: 0.4 }, to: { opacity: 0, scale: 1.8 } })

const styles = stylex.create({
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
