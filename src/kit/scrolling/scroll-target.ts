export type ScrollAlign = 'auto' | 'start' | 'end' | 'center'
type View = { readonly offset: number; readonly size: number; readonly margin: number }

/** Where to scroll so that an item is in view; nothing when it is there already. The margin lies before all items. */
export function scrollTarget(
  item: { readonly start: number; readonly size: number },
  { offset, size, margin }: View,
  align: ScrollAlign,
): number | undefined {
  const top = item.start + margin
  const toEnd = top + item.size - size
  if (align === 'start') return item.start
  if (align === 'end') return toEnd
  if (align === 'center') return top + (item.size - size - margin) / 2
  if (top < offset + margin) return item.start
  return toEnd > offset ? toEnd : undefined
}
