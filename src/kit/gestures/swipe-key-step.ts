type ArrowPress = {
  /** Where the arrow points: 1 is right. */
  readonly way: 1 | -1
  readonly rtl: boolean
  /** Where the row slid. */
  readonly slid: 1 | -1
  /** The action that has the focus; -1 while the row has it. */
  readonly focused: number
  readonly count: number
}

/** The action that an arrow key leads to on an open row, or that it closes the row. */
export function swipeKeyStep({ way, rtl, slid, focused, count }: ArrowPress): number | 'close' | undefined {
  const isTowardContent = way === slid
  if (focused < 0) {
    if (isTowardContent) return 'close'
    return count > 0 ? 0 : undefined
  }
  const next = focused + (rtl ? -way : way)
  if (next >= 0 && next < count) return next
  return isTowardContent ? 'close' : focused
}
