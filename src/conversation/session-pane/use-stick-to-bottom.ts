import { type RefObject, useEffect, useLayoutEffect, useRef } from 'react'

/** So near to the end somebody still follows what is said. */
const FOLLOWING_PX = 80

type StickToBottom = {
  /** For the element that scrolls, whose first child holds all of its content. */
  readonly ref: RefObject<HTMLDivElement | null>
  readonly onScroll: () => void
  /** Stays where it is from now on, such as after a jump. */
  readonly letGo: () => void
}

/** Keeps the end in view while rows come and grow, unless the person has scrolled up. */
export function useStickToBottom(rows: unknown): StickToBottom {
  const ref = useRef<HTMLDivElement>(null)
  const isFollowing = useRef(true)
  const follow = () => {
    const box = ref.current
    if (box && isFollowing.current) box.scrollTop = box.scrollHeight
  }
  useLayoutEffect(follow, [rows])
  useEffect(() => {
    const box = ref.current
    const content = box?.firstElementChild
    if (!content) return undefined
    const sizes = new ResizeObserver(follow)
    sizes.observe(box) // it gets lower when the composer below it grows
    sizes.observe(content)
    return () => sizes.disconnect()
  }, [])
  return {
    ref,
    onScroll() {
      const box = ref.current
      if (box) isFollowing.current = box.scrollHeight - box.scrollTop - box.clientHeight < FOLLOWING_PX
    },
    letGo() {
      isFollowing.current = false
    },
  }
}
