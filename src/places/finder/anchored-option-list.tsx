import { type ComponentProps, type PointerEvent, useLayoutEffect, useRef } from 'react'
import { MwCommandList } from '#design/menus/command.tsx'

type AnchoredOptionListProps = ComponentProps<typeof MwCommandList> & {
  /** Another one begins another list, which shows from its top. */
  readonly listKey: string
}

type Anchor = { readonly option: HTMLElement; readonly offset: number }

/** Keeps the entry under the pointer, or what was scrolled to, in its place while entries come, go and change places. */
export function AnchoredOptionList({ listKey, ...rest }: AnchoredOptionListProps) {
  const list = useRef<HTMLDivElement>(null)
  const pointed = useRef<HTMLElement>(null)
  const anchor = useRef<Anchor>(null)
  const shown = useRef(listKey)
  const scrollTop = useRef(0)

  const takeAnchor = () => {
    anchor.current = list.current && anchorIn(list.current, pointed.current)
  }
  useLayoutEffect(() => {
    const element = list.current
    const last = anchor.current
    if (element && last && shown.current === listKey && element.contains(last.option) && !last.option.hidden) {
      const moved = offsetIn(element, last.option) - last.offset
      if (Math.abs(moved) > 0.5) element.scrollTop += moved
    }
    shown.current = listKey
    takeAnchor()
  })

  const notePointer = ({ target }: PointerEvent<HTMLDivElement>) => {
    pointed.current = target instanceof Element ? target.closest<HTMLElement>('[role=option]') : null
    scrollTop.current = list.current?.scrollTop ?? 0
  }
  /** By now the palette has highlighted the option, and may have scrolled to it. */
  const holdScroll = () => {
    if (list.current && list.current.scrollTop !== scrollTop.current) list.current.scrollTop = scrollTop.current
    takeAnchor()
  }
  const leave = () => {
    pointed.current = null
    takeAnchor()
  }
  return (
    <MwCommandList
      {...rest}
      ref={list}
      onPointerMoveCapture={notePointer}
      onPointerMove={holdScroll}
      onPointerLeave={leave}
      onScroll={takeAnchor}
    />
  )
}

function anchorIn(list: HTMLElement, pointed: HTMLElement | null): Anchor | null {
  const option = pointed && isVisibleIn(list, pointed) ? pointed : list.scrollTop > 0 ? lastVisible(list) : undefined
  return option ? { option, offset: offsetIn(list, option) } : null
}

const offsetIn = (list: HTMLElement, option: HTMLElement) =>
  option.getBoundingClientRect().top - list.getBoundingClientRect().top

const lastVisible = (list: HTMLElement) =>
  Array.from(list.querySelectorAll<HTMLElement>('[role=option]')).findLast(option => isVisibleIn(list, option))

function isVisibleIn(list: HTMLElement, option: HTMLElement): boolean {
  if (option.hidden || !list.contains(option)) return false
  const box = option.getBoundingClientRect()
  const frame = list.getBoundingClientRect()
  return box.height > 0 && box.bottom > frame.top && box.top < frame.bottom
}
