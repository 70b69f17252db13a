import * as stylex from '@stylexjs/stylex'
import type { ComponentProps } from 'react'
import { spaceTokens } from '#design/tokens/tokens.stylex.ts'

/** Holds what happens in a session, one below the other, and scrolls. */
export const SessionScroller = ({ children, ...rest }: Omit<ComponentProps<'div'>, 'className' | 'style'>) => (
  <div {...rest} {...stylex.props(styles.scroller)}>
    <div {...stylex.props(styles.content)}>{children}</div>
  </div>
)

const styles = stylex.create({
  scroller: {
    flexGrow: 1,
    minHeight: 0,
    overflowY: 'auto',
    overscrollBehavior: 'contain',
    position: 'relative', // hidden labels further up would make the whole pane scroll
    scrollbarGutter: 'stable', // nothing moves aside once the messages fill it
  },
  content: {
    display: 'flex',
    flexDirection: 'column',
    gap: spaceTokens.size4,
    padding: spaceTokens.size4,
    paddingBlockStart: spaceTokens.size8, // the first message's actions stand above it
  },
})
