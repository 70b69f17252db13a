import { whenIdle } from '#kit/core/state/later.ts'
import type { TextMirror } from '#kit/overlays/find-in-page/attach-findable.ts'
import type { FindableList } from '#kit/overlays/find-in-page/findable-list.ts'
import type { ItemKey } from './item-offsets.ts'
import { createTextSlots } from './text-slots.ts'

type RowCopiesOptions = Omit<Required<FindableList>, 'slots' | 'reveal'> & {
  /** Brings a row to the middle. */
  readonly show: (index: number) => void
  /** Another row is the one that was found, or none. */
  readonly onFound: () => void
}

/** After so long without another row somebody has stopped scrolling. */
const REST_MS = 150
const COPIES_AT_ONCE = 500

/** Lets the browser's search find rows that aren't on the page, by hidden copies of their texts. */
export function createRowCopies({ show, onFound, ...list }: RowCopiesOptions) {
  let mirror: TextMirror | undefined
  /** How many rows have copies. */
  let copied = 0
  /** The texts have changed since the copies were made. */
  let hasNews = false
  let resting: ReturnType<typeof setTimeout> | undefined
  let found: ItemKey | undefined

  const slots = createTextSlots(list.pieces, () => mirror)
  const setFound = (key?: ItemKey) => {
    if (key === found) return
    found = key
    onFound()
  }
  const findable: FindableList = {
    ...list,
    count: () => Math.min(copied, list.count()),
    slots: slots.byIndex,
    reveal: index => {
      show(index)
      setFound(list.key(index))
    },
  }

  const followNow = () => {
    clearTimeout(resting)
    if (hasNews) mirror?.refresh()
    else mirror?.sync()
    hasNews = false
  }
  /** Copies the rows once the user has stopped scrolling: only then do they search. */
  const followLater = () => {
    clearTimeout(resting)
    if (mirror) resting = setTimeout(() => whenIdle(followNow), REST_MS)
  }
  const attach = async (scroller: HTMLElement, signal: AbortSignal) => {
    const { attachFindable } = await import('#kit/overlays/find-in-page/attach-findable.ts')
    /** Thousands of copies at once would hold up what somebody does meanwhile. */
    const copyMore = () => {
      if (signal.aborted) return
      copied = copied + COPIES_AT_ONCE < list.count() ? copied + COPIES_AT_ONCE : Infinity
      mirror ??= attachFindable(findable, scroller)
      mirror?.sync()
      for (const index of slots.byIndex.keys()) mirror?.adopt(index)
      if (copied !== Infinity) whenIdle(copyMore)
    }
    whenIdle(copyMore)
  }

  return {
    isFound: (key: ItemKey) => key === found,
    /** Shows a text of a row in an element. */
    addSlot: slots.add,
    attach(scroller: HTMLElement, signal: AbortSignal) {
      const endReveal = () => {
        if (found !== undefined) mirror?.release()
        setFound()
      }
      scroller.addEventListener('pointerdown', endReveal, { signal })
      scroller.addEventListener('keydown', endReveal, { signal })
      void attach(scroller, signal)
    },
    detach() {
      clearTimeout(resting)
      mirror?.detach()
      mirror = undefined
      copied = 0
    },
    /** After other rows have come on the page. */
    follow() {
      const items = list.items()
      if (found !== undefined && !items.some(({ index }) => list.key(index) === found)) found = undefined
      slots.keepOnly(new Set(items.map(({ index }) => index)))
      followLater()
    },
    /** After the texts have changed. */
    refresh() {
      hasNews = true
      // What shows its text by the copies has to show it now.
      if (mirror && slots.byIndex.size > 0) followNow()
      else if (mirror) followLater()
      else slots.writeAll()
    },
  }
}
