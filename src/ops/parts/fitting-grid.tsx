import * as stylex from '@stylexjs/stylex'
import type { ReactNode } from 'react'
import { spaceTokens } from '#design/tokens/tokens.stylex.ts'

type FittingGridProps = { readonly tile: keyof typeof tiles; readonly children: ReactNode }

/** Its children share the width, in as few rows as they fit. */
export const FittingGrid = ({ tile, children }: FittingGridProps) => (
  <div {...stylex.props(styles.grid, tiles[tile])}>{children}</div>
)

const fitting = (width: string) => ({ gridTemplateColumns: `repeat(auto-fit, minmax(min(${width}, 100%), 1fr))` })

const styles = stylex.create({ grid: { display: 'grid', gap: spaceTokens.size4, minWidth: 0 } })
const tiles = stylex.create({ small: fitting('8rem'), medium: fitting('14rem'), large: fitting('22rem') })
