import * as stylex from '@stylexjs/stylex'
import { type ComponentProps, useEffectEvent, useImperativeHandle, useLayoutEffect, useRef } from 'react'
import { joinClassNames } from '../styles/class-names.ts'
import { motionTokens } from '../tokens/tokens.stylex.ts'
import { sidebarItemMarker } from './sidebar.stylex.ts'

type ItemProps = ComponentProps<'li'> & {
  /** It is on its way out; whoever lists it takes it away once it has left. */
  readonly leaving?: boolean
  readonly onLeaveComplete?: () => void
}

export function MwSidebarMenuItem({ leaving = false, onLeaveComplete, ref, className, ...rest }: ItemProps) {
  const item = useRef<HTMLLIElement>(null)
  useImperativeHandle<HTMLLIElement | null, HTMLLIElement | null>(ref, () => item.current)
  const hasLeft = useEffectEvent(() => onLeaveComplete?.())
  useLayoutEffect(() => {
    const element = item.current
    if (!leaving || !element) return undefined
    if (element.contains(document.activeElement)) focusNeighbour(element)
    let isLeaving = true
    // Its transitions begin with the next frame.
    const frame = requestAnimationFrame(() => {
      const ends = element.getAnimations().map(({ finished }) => finished)
      void Promise.allSettled(ends).then(() => isLeaving && hasLeft())
    })
    return () => {
      isLeaving = false
      cancelAnimationFrame(frame)
    }
  }, [leaving])

  const { className: own } = stylex.props(sidebarItemMarker, styles.item, leaving && styles.leaving)
  return (
    <li
      {...rest}
      ref={item}
      inert={leaving || rest.inert}
      data-ending-style={leaving ? '' : undefined}
      className={joinClassNames(own, className)}
    />
  )
}

const FOCUSABLE = "a[href], button:not([disabled]), [tabindex]:not([tabindex='-1'])"

/** Else the focus would be lost with the item. */
function focusNeighbour(item: Element) {
  const staying = Array.from(item.parentElement?.children ?? []).filter(
    other => other === item || !other.hasAttribute('data-ending-style'),
  )
  const index = staying.indexOf(item)
  const neighbour = staying[index + 1] ?? staying[index - 1]
  neighbour?.querySelector<HTMLElement>(FOCUSABLE)?.focus()
}

const styles = stylex.create({
  item: {
    display: 'grid',
    gridTemplateColumns: 'minmax(0, 1fr)',
    interpolateSize: 'allow-keywords',
    minWidth: 0,
    position: 'relative',
  },
  leaving: {
    height: 0,
    opacity: 0,
    overflow: 'hidden',
    transitionDuration: motionTokens.durationExit,
    transitionProperty: { default: 'height, opacity', '@media (prefers-reduced-motion: reduce)': 'opacity' },
    transitionTimingFunction: motionTokens.easingExit,
  },
})
