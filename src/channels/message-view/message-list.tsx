import * as stylex from '@stylexjs/stylex'
import {
  memo,
  type ReactNode,
  type RefObject,
  useCallback,
  useLayoutEffect,
  useState,
  useSyncExternalStore,
} from 'react'
import { MwMessageJumpToPresent } from '#design/message/jump-to-present.tsx'
import { focusStyles } from '#design/styles/focus-styles.ts'
import { spaceTokens } from '#design/tokens/tokens.stylex.ts'
import type { VirtualItem, VirtualList } from '#kit/scrolling/virtual-list.ts'
import { copyRows } from './copy-rows.ts'
import { focusList } from './focus-list.ts'
import { createMessageListControllers, type ListItem } from './message-list-controllers.ts'

/** For so many frames a jump aims at its row, while the rows around it turn out larger or smaller than expected. */
const AIM_FRAMES = 6

type MessageListProps<Item> = {
  readonly items: readonly Item[]
  /** Names the place. Another one is shown from its end. */
  readonly reset?: string
  /** Each time it rises, the list goes to its end. */
  readonly toEnd: number
  /** How much was said since the place was opened. */
  readonly said?: number
  /** The key of an item to bring into view, each time that `n` is another. The item may go and come back meanwhile. */
  readonly target?: { readonly key: string | undefined; readonly n: number }
  /** The newest items aren't among these. The composer says so, and leads back to them. */
  readonly isOld?: boolean
  readonly scrollRef: RefObject<HTMLDivElement | null>
  /** What the browser's search finds in an item. It never changes. */
  readonly textOf: (item: Item) => string
  /** Draws an item. The same function draws the same. */
  readonly draw: (item: Item) => ReactNode
}

/** The messages of a place. Only those around what shows are on the page, and what is being read never moves. */
export function MessageList<Item extends ListItem>(props: MessageListProps<Item>) {
  const { items, reset, toEnd, said, target, isOld = false, scrollRef, textOf, draw } = props
  const [{ list, stick, known, setKnown }] = useState(() => createMessageListControllers(textOf))
  const rows = useSyncExternalStore(list.subscribe, list.items)
  const size = useSyncExternalStore(list.subscribe, list.size)
  const isAtEnd = useSyncExternalStore(stick.subscribe, () => stick.get().following || stick.get().atBottom)

  useLayoutEffect(() => list.measureDrawn())
  useLayoutEffect(() => {
    setKnown(items)
    // At the end of an older part the list must not follow when the next part comes.
    if (isOld && stick.get().following) stick.release()
    list.refresh()
  }, [list, stick, setKnown, items, isOld])
  useLayoutEffect(() => stick.scrollToBottom(), [stick, reset, toEnd])
  useLayoutEffect(() => {
    // A jump to the end doesn't follow it, as older messages may come late. Whoever stayed there hears what is said next.
    if (stick.get().atBottom) stick.scrollToBottom()
  }, [stick, said])

  const { key: aim, n: aimed } = target ?? {}
  useLayoutEffect(() => {
    if (aimed === undefined) return undefined
    const center = () => {
      const index = known().findIndex(({ key }) => key === aim)
      list.scrollToIndex(index, { align: 'center' })
      stick.release()
    }
    center()
    // Until the rows around it have their sizes, or somebody has gone to the end meanwhile.
    const hold = () => (stick.get().following ? stop() : center())
    const unsubscribe = list.subscribe(hold)
    let frames = AIM_FRAMES
    let frame = requestAnimationFrame(function next() {
      frame = requestAnimationFrame(next)
      hold()
      if (--frames === 0) stop()
    })
    const stop = () => {
      unsubscribe()
      cancelAnimationFrame(frame)
    }
    return stop
    // oxlint-disable-next-line react/exhaustive-deps -- rows that come in later don't call the view back
  }, [list, stick, aimed])

  const connect = useCallback(
    (element: HTMLDivElement) => {
      scrollRef.current = element
      const stops = [list.connect(element, { findable: true }), stick.connect(element), keepEnd(element, stick)]
      return () => {
        scrollRef.current = null
        for (const stop of stops) stop()
      }
    },
    [list, stick, scrollRef],
  )
  const showPresent = () => {
    focusList(scrollRef.current)
    stick.scrollToBottom()
  }
  /** The list knows the items of the last drawing until it is told of others. */
  const itemOf = ({ index, key }: VirtualItem) => [items[index], known()[index]].find(item => item?.key === key)

  return (
    <div {...stylex.props(styles.frame)}>
      <div
        ref={connect}
        role="log"
        aria-live="off" // it draws old messages too: who listens is told what arrives
        aria-label="Messages"
        tabIndex={0}
        onCopy={copyRows}
        {...stylex.props(styles.scroller, focusStyles.ring)}
      >
        <div {...stylex.props(styles.content)}>
          <div {...stylex.props(styles.rows)} style={{ height: size }}>
            {rows.map(row => {
              const { key, index, start, found } = row
              const item = itemOf(row)
              return item && <Row key={key} {...{ list, index, start, found, item, draw }} />
            })}
          </div>
        </div>
      </div>
      <MwMessageJumpToPresent
        shown={!isOld && !isAtEnd}
        onMouseDown={event => event.preventDefault()} // who writes below goes on there
        onClick={showPresent}
        {...stylex.props(styles.present)}
      />
    </div>
  )
}

type RowProps<Item> = Pick<VirtualItem, 'index' | 'start' | 'found'> & {
  readonly list: VirtualList
  readonly item: Item
  readonly draw: (item: Item) => ReactNode
}

/** Drawn again only when its item or its place has changed, not with every scroll. */
const Row = memo(function Row<Item>({ list, index, start, found, item, draw }: RowProps<Item>) {
  const measure = useCallback((element: HTMLDivElement) => list.measure(index, element), [list, index])
  return (
    <div
      ref={measure}
      data-row=""
      data-found={found && ''}
      {...stylex.props(styles.row)}
      style={{ transform: `translateY(${start}px)` }}
    >
      {draw(item)}
    </div>
  )
}) as <Item>(props: RowProps<Item>) => ReactNode

/** Stays at the end when only the space below the rows grows, such as with a longer text in the composer. */
function keepEnd(element: HTMLElement, stick: { get: () => { following: boolean }; scrollToBottom: () => void }) {
  const sizes = new ResizeObserver(() => {
    if (stick.get().following) stick.scrollToBottom()
  })
  if (element.firstElementChild) sizes.observe(element.firstElementChild, { box: 'border-box' })
  return () => sizes.disconnect()
}

const COMPOSER_HEIGHT = 'var(--composer-h, 0px)'

const styles = stylex.create({
  frame: { display: 'flex', flexDirection: 'column', flexGrow: 1, minHeight: 0, position: 'relative' },
  scroller: {
    display: 'flex',
    flexDirection: 'column',
    flexGrow: 1,
    minHeight: 0,
    outlineOffset: '-2px',
    overflowY: 'auto',
    position: 'relative',
    // What the keys lead to doesn't stay below the composer.
    scrollPaddingBlockEnd: COMPOSER_HEIGHT,
  },
  // A short history stands at the end, beside the composer.
  content: {
    display: 'flex',
    flexDirection: 'column',
    flexGrow: 1,
    flexShrink: 0,
    justifyContent: 'end',
    paddingBlockEnd: `calc(16px + ${COMPOSER_HEIGHT})`,
    paddingBlockStart: '16px',
  },
  rows: { flexShrink: 0, position: 'relative' },
  row: { insetInline: 0, position: 'absolute', top: 0 },
  present: { bottom: `calc(${spaceTokens.size4} + ${COMPOSER_HEIGHT})` },
})
