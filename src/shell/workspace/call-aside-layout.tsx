import * as stylex from '@stylexjs/stylex'
import type { ReactNode } from 'react'
import { colorTokens, dimensionTokens, strokeTokens } from '#design/tokens/tokens.stylex.ts'

type CallAsideLayoutProps = {
  /** The stage of a call, which takes the room that is left. */
  readonly call?: ReactNode
  /** The call as one line: above the chat, or in the stage's place where there is no room for both. */
  readonly row?: ReactNode
  /** The chat. */
  readonly children: ReactNode
}

/** A conversation with its call. Its own element is always the same, so that it stays as it is when a call comes. */
export function CallAsideLayout({ call, row, children }: CallAsideLayoutProps) {
  const isAlone = !call && !row
  return (
    <div {...stylex.props(isAlone ? styles.none : styles.pane)}>
      <div {...stylex.props(isAlone ? styles.none : [styles.parts, Boolean(call) && styles.sideBySide])}>
        {call && <div {...stylex.props(styles.stage)}>{call}</div>}
        {row && <div {...stylex.props(Boolean(call) && styles.insteadOfStage)}>{row}</div>}
        <div
          data-mw-pane="true"
          {...stylex.props(isAlone ? styles.none : [styles.chat, Boolean(call) && styles.besideStage])}
        >
          {children}
        </div>
      </div>
    </div>
  )
}

const NARROW = '@container call-pane (width < 48rem)'

const styles = stylex.create({
  none: { display: 'contents' },
  pane: {
    containerName: 'call-pane',
    containerType: 'inline-size',
    display: 'flex',
    flexBasis: 0,
    flexGrow: 1,
    minHeight: 0,
    minWidth: 0,
  },
  parts: { display: 'flex', flexBasis: 0, flexDirection: 'column', flexGrow: 1, minHeight: 0, minWidth: 0 },
  sideBySide: { flexDirection: { default: 'row', [NARROW]: 'column' } },
  stage: {
    display: { default: 'flex', [NARROW]: 'none' },
    flexBasis: 0,
    flexDirection: 'column',
    flexGrow: 1,
    minWidth: 0,
  },
  insteadOfStage: { display: { default: 'none', [NARROW]: 'block' } },
  /** Its header lies over it, and not over the call. */
  chat: {
    '--window-buttons': 'initial',
    display: 'flex',
    flexBasis: 0,
    flexDirection: 'column',
    flexGrow: 1,
    minHeight: 0,
    minWidth: 0,
    position: 'relative',
  },
  besideStage: {
    borderInlineStartColor: colorTokens.borderDefault,
    borderInlineStartStyle: { default: 'solid', [NARROW]: 'none' },
    borderInlineStartWidth: strokeTokens.widthHairline,
    flexGrow: { default: 0, [NARROW]: 1 },
    flexBasis: { default: dimensionTokens.widthDrawer, [NARROW]: 0 },
  },
})
