import * as stylex from '@stylexjs/stylex'
import { type ReactNode, useEffect, useMemo, useRef, useSyncExternalStore } from 'react'
import { MwIcon } from '#design/icons/icon.tsx'
import { cornerTokens, motionTokens, spaceTokens } from '#design/tokens/tokens.stylex.ts'
import { typography } from '#design/type/typography.ts'
import type { Area } from './area.ts'
import type { CursorFeed } from './cursor-feed.ts'
import { cursorColor, cursorStore, interpolateCursor, type LiveCursor } from './cursor-store.ts'

type CursorOverlayProps = {
  readonly feed: CursorFeed
  /** Drawn so much later that movements are even. */
  readonly delay?: number
  /** Who has rested for so long is hidden. */
  readonly fadeAfter?: number
  /** Covers the window, above everything else. */
  readonly viewport?: boolean
  /** What the feed's fractions are of; else the overlay itself. */
  readonly bounds?: () => Area
  /** What else lies over the area. */
  readonly children?: ReactNode
}

/** The pointers of others. */
export function CursorOverlay(props: CursorOverlayProps) {
  const { feed, delay = 100, fadeAfter = 3000, viewport = false, bounds, children } = props
  const store = useMemo(() => cursorStore(feed), [feed])
  const cursors = useSyncExternalStore(store.subscribe, store.read)
  const overlay = useRef<HTMLDivElement>(null)

  useEffect(() => {
    if (cursors.length === 0) return undefined
    let frame = requestAnimationFrame(draw)
    function draw() {
      frame = requestAnimationFrame(draw)
      if (overlay.current) place(overlay.current, cursors, { delay, fadeAfter, bounds })
    }
    return () => cancelAnimationFrame(frame)
  }, [cursors, delay, fadeAfter, bounds])

  useEffect(() => (viewport && overlay.current ? stayOnTop(overlay.current) : undefined), [viewport])
  useEffect(() => {
    if (viewport && cursors.length > 0 && overlay.current?.matches(':popover-open') === false)
      showOnTop(overlay.current)
  }, [viewport, cursors])

  return (
    <div
      ref={overlay}
      aria-hidden
      data-agent-hidden=""
      data-follow-ignore=""
      popover={viewport ? 'manual' : undefined}
      className={viewport ? onTop : within}
    >
      {cursors.map(cursor => (
        <Cursor key={cursor.id} cursor={cursor} />
      ))}
      {children}
    </div>
  )
}

const Cursor = ({ cursor: { id, name, bot } }: { readonly cursor: LiveCursor }) => (
  <div {...stylex.props(styles.cursor)}>
    <svg viewBox="0 0 16 20" width={16} height={20} {...stylex.props(styles.arrow)}>
      <path
        d="M1 1 L1 16 L5 12 L8 19 L11 18 L8 11 L14 11 Z"
        fill={cursorColor(id)}
        stroke="#fff"
        strokeWidth={1.5}
        strokeLinejoin="round"
      />
    </svg>
    <span className={label} style={{ backgroundColor: cursorColor(id) }}>
      {bot && <MwIcon name="bot" size="small" />}
      <span {...stylex.props(styles.name)}>{name}</span>
    </span>
  </div>
)

type Drawing = Required<Pick<CursorOverlayProps, 'delay' | 'fadeAfter'>> & Pick<CursorOverlayProps, 'bounds'>

/** Moves the elements themselves, so that nothing renders while pointers move. */
function place(overlay: HTMLElement, cursors: readonly LiveCursor[], { delay, fadeAfter, bounds }: Drawing) {
  const own = overlay.getBoundingClientRect()
  const area = bounds?.() ?? own
  const now = performance.now()
  for (const [index, { samples }] of cursors.entries()) {
    const element = overlay.children[index]
    const last = samples.at(-1)
    if (!(element instanceof HTMLElement) || !last) continue
    const isResting = now - last.at > fadeAfter
    element.style.opacity = isResting || area.width === 0 || area.height === 0 ? '0' : '1'
    const { x, y } = interpolateCursor(samples, now - delay)
    const left = area.left - own.left + x * area.width
    const top = area.top - own.top + y * area.height
    element.style.transform = `translate(${left}px, ${top}px)`
  }
}

/** Two of them would rise above each other without end. */
const overlays = new WeakSet<EventTarget>()

/** Goes above every popover that opens after it. */
function stayOnTop(overlay: HTMLElement) {
  overlays.add(overlay)
  const rise = (event: Event) => {
    const isOverlay = event.target !== null && overlays.has(event.target)
    if (!isOverlay && event instanceof ToggleEvent && event.newState === 'open') showOnTop(overlay)
  }
  showOnTop(overlay)
  document.addEventListener('toggle', rise, { capture: true })
  return () => {
    document.removeEventListener('toggle', rise, { capture: true })
    if (overlay.matches(':popover-open')) overlay.hidePopover()
  }
}

function showOnTop(overlay: HTMLElement) {
  const focused = document.activeElement
  try {
    if (overlay.matches(':popover-open')) overlay.hidePopover()
    overlay.showPopover()
  } catch {
    return // it isn't on the page any more
  }
  if (focused instanceof HTMLElement && focused !== document.activeElement) focused.focus({ preventScroll: true })
}

const styles = stylex.create({
  overlay: { overflow: 'hidden', pointerEvents: 'none' },
  within: { inset: 0, position: 'absolute' },
  window: {
    backgroundColor: 'transparent',
    borderStyle: 'none',
    height: '100%',
    inset: 0,
    margin: 0,
    maxHeight: 'none',
    maxWidth: 'none',
    padding: 0,
    position: 'fixed',
    width: '100%',
  },
  cursor: {
    left: 0,
    opacity: 0,
    position: 'absolute',
    top: 0,
    transitionDuration: motionTokens.durationStandard,
    transitionProperty: 'opacity',
    willChange: 'transform',
  },
  arrow: { display: 'block', filter: 'drop-shadow(0 1px 1px rgb(0 0 0 / 0.3))' },
  label: {
    alignItems: 'center',
    borderRadius: cornerTokens.cornerFull,
    color: '#fff',
    display: 'inline-flex',
    gap: spaceTokens.size1,
    left: '0.875rem',
    maxWidth: '12rem',
    paddingBlock: spaceTokens.size0_5,
    paddingInline: spaceTokens.size2,
    position: 'absolute',
    top: '0.875rem',
    width: 'max-content',
  },
  name: { overflow: 'hidden', textOverflow: 'ellipsis', whiteSpace: 'nowrap' },
})

const { className: label } = stylex.props(typography.caption, styles.label)
const { className: within } = stylex.props(styles.overlay, styles.within)
const { className: onTop } = stylex.props(styles.overlay, styles.window)
