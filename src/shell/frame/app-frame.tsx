import * as stylex from '@stylexjs/stylex'
import type { ReactNode } from 'react'
import { joinClassNames } from '#design/styles/class-names.ts'
import { hairlines } from '#design/styles/hairlines.ts'

/** Holds the screens. It is flush where no title bar stands above it. */
export const AppFrame = ({ flush, children }: { readonly flush: boolean; readonly children: ReactNode }) => (
  <div className={joinClassNames('app-frame', stylex.props(styles.frame, !flush && hairlines.above).className)}>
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
})
