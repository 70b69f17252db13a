import * as stylex from '@stylexjs/stylex'
import { type ComponentProps, type KeyboardEvent, type PointerEvent, useEffect, useRef } from 'react'
import { trackPointerDrag } from '#kit/behaviours/pointer-drag.ts'
import { joinClassNames } from '../styles/class-names.ts'
import { layerOrderTokens } from '../tokens/component-tokens.stylex.ts'
import { colorTokens, cornerTokens, motionTokens, strokeTokens } from '../tokens/tokens.stylex.ts'

/** Widths are in pixels. */
type Sizes = {
  readonly value: number
  readonly min: number
  readonly max: number
  readonly defaultValue?: number
}

type HandleProps = Omit<ComponentProps<'div'>, 'defaultValue'> &
  Sizes & {
    readonly label: string
    /** The side of its pane that it lies at: by the right one, moving right makes the pane wider. */
    readonly edge: 'left' | 'right'
    /** A double press gives no size where there is no default one: the owner then takes its own. */
    readonly onResize: (size: number | undefined, committed: boolean) => void
    /** The pane was dragged so small that it should close. */
    readonly onCollapse?: () => void
    readonly onResizingChange?: (resizing: boolean) => void
    /** How far the line stays away from both ends. */
    readonly lineInset?: string
    /** The gap between the panes, in whose middle the handle lies. */
    readonly gap?: string
  }

/** A drag begins only here, so that a press that shakes a little is still a press. */
const THRESHOLD_PX = 3
const KEY_STEP_PX = 16

/** Makes the pane beside it wider and narrower. */
export function MwSplitViewHandle(props: HandleProps) {
  const { label, edge, value, min, max, defaultValue, onResize, onCollapse, onResizingChange, ...others } = props
  const { lineInset, gap, className, style, ...rest } = others
  const stopDrag = useRef<() => void>(undefined)
  useEffect(() => () => stopDrag.current?.(), [])

  const direction = edge === 'right' ? 1 : -1
  const fit = (size: number) => Math.round(Math.min(Math.max(size, min), max))

  const onKeyDown = (event: KeyboardEvent<HTMLDivElement>) => {
    const size = sizeByKey(event.key, { value, min, max, defaultValue }, direction)
    if (size === undefined) return
    event.preventDefault()
    onResize(fit(size), true)
  }

  const onPointerDown = (event: PointerEvent<HTMLDivElement>) => {
    if (event.button !== 0) return
    event.preventDefault()
    stopDrag.current?.()
    const startX = event.clientX
    let last = value
    const stop = trackPointerDrag(event.currentTarget, event.nativeEvent, {
      threshold: THRESHOLD_PX,
      cancelOnEscape: true,
      onStart: () => onResizingChange?.(true),
      onMove: ({ x }) => {
        const size = value + direction * (x - startX)
        if (onCollapse && size < min / 2) {
          stop()
          onResizingChange?.(false)
          onCollapse()
          return
        }
        last = fit(size)
        onResize(last, false)
      },
      onEnd: (_, cancelled) => {
        onResizingChange?.(false)
        onResize(cancelled ? value : last, true)
      },
    })
    stopDrag.current = stop
  }

  const { className: own } = stylex.props(styles.handle, edges[edge])
  return (
    <div
      role="separator"
      aria-orientation="vertical"
      aria-label={label}
      aria-valuenow={value}
      aria-valuemin={min}
      aria-valuemax={max}
      tabIndex={0}
      {...rest}
      onKeyDown={onKeyDown}
      onPointerDown={onPointerDown}
      onDoubleClick={() => onResize(defaultValue, true)}
      className={joinClassNames(own, className)}
      style={{ ...variables({ '--mw-split-handle-inset': lineInset, '--mw-split-handle-gap': gap }), ...style }}
    />
  )
}

function sizeByKey(key: string, { value, min, max, defaultValue }: Sizes, direction: number): number | undefined {
  if (key === 'ArrowRight') return value + KEY_STEP_PX * direction
  if (key === 'ArrowLeft') return value - KEY_STEP_PX * direction
  if (key === 'Home') return min
  if (key === 'End') return max
  return key === 'Enter' ? defaultValue : undefined
}

const variables = (all: Readonly<Record<string, string | undefined>>) =>
  Object.fromEntries(Object.entries(all).filter(([, value]) => value !== undefined))

const WIDTH = '0.5rem'
const LINE = strokeTokens.widthOutline
/** Without a gap as wide as to put the handle just inside its pane. */
const GAP = `var(--mw-split-handle-gap, calc(${WIDTH} * -1))`
const OUTWARDS = `calc((${GAP} + ${WIDTH}) / -2)`
/** In a gap the line stands in the handle's middle, else at the edge of the pane. */
const LINE_PLACE = `clamp(0px, (${GAP} + ${WIDTH}) * 100, (${WIDTH} - ${LINE}) / 2)`

const HOLDS = ':active, :focus-visible, [data-preview~="active"], [data-preview~="focus"]'
const HOVERED = `:is(:hover, [data-preview~="hover"]):not(${HOLDS})`
const HELD = `:is(${HOLDS})`

const styles = stylex.create({
  handle: {
    '::before': {
      backgroundColor: 'var(--mw-split-handle-color)',
      borderRadius: cornerTokens.cornerFull,
      content: '""',
      insetBlock: 'var(--mw-split-handle-inset, 0px)',
      position: 'absolute',
      transitionDuration: motionTokens.durationFast,
      transitionProperty: 'background-color',
      width: LINE,
    },
    '--mw-split-handle-color': {
      default: 'transparent',
      [HOVERED]: `color-mix(in oklab, ${colorTokens.textDefault} 15%, transparent)`,
      [HELD]: colorTokens.outlineFocus,
    },
    cursor: 'col-resize',
    insetBlock: 0,
    outline: 'none',
    position: 'absolute',
    touchAction: 'none',
    width: WIDTH,
    zIndex: layerOrderTokens.chrome,
  },
})

const edges = stylex.create({
  left: { '::before': { left: LINE_PLACE }, left: OUTWARDS },
  right: { '::before': { right: LINE_PLACE }, right: OUTWARDS },
})
