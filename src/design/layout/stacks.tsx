import * as stylex from '@stylexjs/stylex'
import { joinClassNames } from '../styles/class-names.ts'
import type { ElementProps, Tag } from '../styles/element-props.ts'
import { spacing, type SpacingProps } from './spacing.ts'
import { dimensionTokens } from '../tokens/tokens.stylex.ts'

type Align = { readonly align?: keyof typeof aligned }
type LayoutProps = SpacingProps & {
  /** Takes the free space of the flex container around it. */
  readonly grow?: boolean
}
type RowProps = LayoutProps & Align & { readonly justify?: keyof typeof justified; readonly wrap?: boolean }
type GridProps = LayoutProps & {
  readonly columns?: keyof typeof columnCounts
  /** As many columns of at least this width as there is room for. */
  readonly tile?: keyof typeof tiles
}

/** A column. */
export const MwStack = <As extends Tag = 'div'>({ align, ...props }: ElementProps<As, LayoutProps & Align>) =>
  layout(props, styles.stack, align && aligned[align])

export const MwRow = <As extends Tag = 'div'>(given: ElementProps<As, RowProps>) => {
  const { align = 'center', justify, wrap = true, ...props } = given
  return layout(props, styles.row, wrap && styles.wrapping, aligned[align], justify && justified[justify])
}

export const MwGrid = <As extends Tag = 'div'>(given: ElementProps<As, GridProps>) => {
  const { columns = 2, tile, ...props } = given
  return layout(props, styles.grid, tile ? tiles[tile] : columnCounts[columns])
}

/** Its children lie in the middle, both ways. */
export const MwCenter = <As extends Tag = 'div'>(props: ElementProps<As, LayoutProps>) => layout(props, styles.center)

type AnyLayoutProps = LayoutProps & { readonly as?: Tag; readonly className?: string }

function layout(props: AnyLayoutProps, ...own: readonly stylex.StyleXArray<stylex.StyleXStyles>[]) {
  const { as: Element = 'div', gap, padding, paddingInline, paddingBlock, grow, className, ...rest } = props
  const spaces = spacing({ gap, padding, paddingInline, paddingBlock })
  const { className: styled } = stylex.props(styles.all, own, spaces, grow && styles.growing)
  return <Element {...rest} className={joinClassNames(styled, className)} />
}

const styles = stylex.create({
  all: { boxSizing: 'border-box', listStyle: 'none', margin: 0, minWidth: 0 },
  stack: { display: 'flex', flexDirection: 'column' },
  row: { display: 'flex' },
  wrapping: { flexWrap: 'wrap' },
  grid: { display: 'grid' },
  center: { display: 'grid', placeItems: 'center' },
  growing: { flexBasis: 0, flexGrow: 1, flexShrink: 1, minHeight: 0 },
})

const aligned = stylex.create({
  start: { alignItems: 'start' },
  center: { alignItems: 'center' },
  end: { alignItems: 'end' },
  baseline: { alignItems: 'baseline' },
  stretch: { alignItems: 'stretch' },
})

const justified = stylex.create({
  start: { justifyContent: 'start' },
  center: { justifyContent: 'center' },
  end: { justifyContent: 'end' },
  between: { justifyContent: 'space-between' },
})

const equal = (count: number) => ({ gridTemplateColumns: `repeat(${count}, minmax(0, 1fr))` })
const columnCounts = stylex.create({
  1: equal(1),
  2: equal(2),
  3: equal(3),
  4: equal(4),
  5: equal(5),
  6: equal(6),
})

const filled = (width: string) => ({ gridTemplateColumns: `repeat(auto-fill, minmax(min(${width}, 100%), 1fr))` })
const tiles = stylex.create({
  small: filled(dimensionTokens.widthTileSmall),
  medium: filled(dimensionTokens.widthTileMedium),
  large: filled(dimensionTokens.widthTileLarge),
})
