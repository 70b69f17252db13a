import { isRtl } from '#kit/core/input/page.ts'

type Size = { readonly width: number; readonly height: number }

/** The column, 0 or 1, in which each picture goes: the one that is shorter by then. */
export function gifColumns(sizes: readonly Size[]): readonly (0 | 1)[] {
  const heights: [number, number] = [0, 0]
  return sizes.map(({ width, height }) => {
    const column = heights[1] < heights[0] ? 1 : 0
    heights[column] += width > 0 && height > 0 ? height / width : 1
    return column
  })
}

/** The item that an arrow key leads to. Items say in `data-column` where they stand. */
export function nextGifInColumns(
  items: readonly HTMLElement[],
  current: HTMLElement | undefined,
  key: string,
): HTMLElement | undefined {
  const inColumn = (column: number) => items.filter(({ dataset }) => Number(dataset.column) === column)
  if (!current) return key === 'ArrowDown' ? inColumn(0)[0] : undefined
  const column = Number(current.dataset.column)
  if (key === 'ArrowDown' || key === 'ArrowUp') {
    const own = inColumn(column)
    return own[own.indexOf(current) + (key === 'ArrowDown' ? 1 : -1)] ?? current
  }
  if (key !== 'ArrowLeft' && key !== 'ArrowRight') return undefined
  const isForward = (key === 'ArrowRight') !== isRtl(current)
  const distance = (item: HTMLElement) => Math.abs(middleOf(item) - middleOf(current))
  // Of two equally near ones the upper stays.
  return inColumn(column + (isForward ? 1 : -1)).reduce<HTMLElement | undefined>(
    (nearest, item) => (nearest && distance(nearest) <= distance(item) ? nearest : item),
    undefined,
  )
}

function middleOf(item: HTMLElement): number {
  const { top, height } = item.getBoundingClientRect()
  return top + height / 2
}
