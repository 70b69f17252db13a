/** How far from its end a list asks for more. */
const END_PX = 40

export type ListStatus = 'idle' | 'loading' | 'error'
type Setup = {
  readonly count: () => number
  readonly status: () => ListStatus
  readonly onLoadMore: () => (() => void) | undefined
}

/** Asks the page for more items as the person comes to the end of a list: once for each number of items. */
export function createLoadMore({ count, status, onLoadMore }: Setup) {
  let asked = -1
  const reached = () => {
    const loadMore = onLoadMore()
    const isDue = status() === 'error' || (status() !== 'loading' && count() !== asked)
    if (!loadMore || !isDue) return
    asked = count()
    loadMore()
  }
  return {
    reached,
    /** Watches whatever scrolls inside the element. */
    bind: (element: HTMLElement): (() => void) => {
      const onScroll = ({ target }: Event) => {
        if (!(target instanceof Element)) return
        const { scrollTop, clientHeight, scrollHeight } = target
        if (scrollTop + clientHeight >= scrollHeight - END_PX) reached()
      }
      element.addEventListener('scroll', onScroll, { capture: true, passive: true })
      return () => element.removeEventListener('scroll', onScroll, true)
    },
  }
}
