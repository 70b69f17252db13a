import * as stylex from '@stylexjs/stylex'
import type { ReactNode } from 'react'
import { MwShellAside } from '#design/frame/shell-panes.tsx'

type CallAsideLayoutProps = {
  /** The stage of a call, which takes the room that is left. */
  readonly call?: ReactNode
  /** A call as one line. */
  readonly row?: ReactNode
  /** The chat. */
  readonly children: ReactNode
}

/** A conversation beside its call. */
export function CallAsideLayout({ call, row, children }: CallAsideLayoutProps) {
  if (call) {
    return (
      <div {...stylex.props(styles.all)}>
        <div {...stylex.props(styles.rest)}>{call}</div>
        {row}
        <MwShellAside aria-label="Chat" className={chat}>
          {children}
        </MwShellAside>
      </div>
    )
  }
  if (!row) return children
  return (
    <div {...stylex.props(styles.all, styles.column)}>
      {row}
      <div {...stylex.props(styles.rest)}>{children}</div>
    </div>
  )
}

const styles = stylex.create({
  all: { display: 'flex', flexBasis: 0, flexGrow: 1, minHeight: 0, minWidth: 0 },
  column: { flexDirection: 'column' },
  rest: { display: 'flex', flexBasis: 0, flexDirection: 'column', flexGrow: 1, minHeight: 0, minWidth: 0 },
  chat: { display: 'flex', flexDirection: 'column' },
})
const { className: chat } = stylex.props(styles.chat)
