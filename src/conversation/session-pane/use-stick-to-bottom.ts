import { type RefObject, useLayoutEffect, useRef, useState } from 'react'
import { createStickToBottom } from '#kit/scrolling/stick-to-bottom.ts'

/** So near to the end somebody still follows what is said. */
const FOLLOWING_PX = 80

type StickToBottom = {
  /** For the element that scrolls. */
  readonly ref: RefObject<HTMLDivElement | null>
  /** Goes to a row, and stays there. */
  readonly show: (row: Element) => void
  /** Goes to the end, where somebody's own next words will stand. */
  readonly toEnd: () => void
}

/** Keeps the end in view while rows come and grow, unless the person has scrolled up. */
export function useStickToBottom(): StickToBottom {
  const ref = useRef<HTMLDivElement>(null)
  const [stick] = useState(() => createStickToBottom({ threshold: FOLLOWING_PX }))
  useLayoutEffect(() => (ref.current ? stick.connect(ref.current) : undefined), [stick])
  return { ref, show: stick.show, toEnd: stick.scrollToBottom }
}
