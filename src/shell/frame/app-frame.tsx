import * as stylex from '@stylexjs/stylex'
import type { ReactNode } from 'react'
import { joinClassNames } from '#design/styles/class-names.ts'
import { colorTokens, strokeTokens } from '#design/tokens/tokens.stylex.ts'

/** Holds the screens. It is flush where no title bar stands above it. */
export const AppFrame = ({ flush, children }: { readonly flush: boolean; readonly children: ReactNode }) => (
  <div className={joinClassNames('app-frame', stylex.props(styles.frame, !flush && styles.belowTitleBar).className)}>
    {children}
  </div>
)

const styles = stylex.create({
  frame: {
    display: 'flex',
    flexBasis: 0,
    flexDirection: 'column',
    flexGrow: 1,
    minHeight: 0,
    // Cuts off what is hidden far down in a long list, too: it would let the whole window scroll.
    overflow: 'clip',
    position: 'relative',
  },
  belowTitleBar: {
    borderBlockStartColor: colorTokens.borderDefault,
    borderBlockStartStyle: 'solid',
    borderBlockStartWidth: strokeTokens.widthHairline,
  },
})
