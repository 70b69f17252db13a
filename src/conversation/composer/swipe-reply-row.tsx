import * as stylex from '@stylexjs/stylex'
import type { ReactNode } from 'react'
import { MwIcon } from '#design/icons/icon.tsx'
import { colorTokens, motionTokens, spaceTokens } from '#design/tokens/tokens.stylex.ts'
import { bindParts } from '#kit/core/react/bind-parts.ts'
import { messageSwipe } from './message-swipe.ts'

const { Root, Row, Content, Actions, Reply } = bindParts(messageSwipe, {
  root: 'div',
  row: 'div',
  content: 'div',
  actions: 'div',
  reply: 'button',
})

/** Stands around the `SwipeReplyRow`s of a list; `onReply` gets the value of the one that is answered. */
export const SwipeReplyRoot = Root

type RowProps = { readonly value: string; readonly disabled?: boolean; readonly children: ReactNode }

/** A message that can be answered by swiping it aside. */
export const SwipeReplyRow = ({ value, disabled = false, children }: RowProps) => (
  <Row value={value} disabled={disabled} {...stylex.props(styles.row)}>
    {!disabled && (
      <Actions side="start" {...stylex.props(styles.actions)}>
        <Reply {...stylex.props(styles.reply)}>
          <MwIcon name="reply" />
        </Reply>
      </Actions>
    )}
    <Content {...stylex.props(styles.content)}>{children}</Content>
  </Row>
)

const styles = stylex.create({
  // The browser keeps scrolling, and leaves moves to the side to us.
  row: { overflowX: 'clip', position: 'relative', touchAction: 'pan-y' },
  actions: {
    alignItems: 'center',
    display: 'flex',
    insetBlock: 0,
    insetInlineStart: 0,
    position: 'absolute',
    // The row has no background that would cover it.
    visibility: { default: 'hidden', ':has(+ [data-swipe])': 'visible' },
  },
  reply: {
    backgroundColor: 'transparent',
    borderStyle: 'none',
    color: colorTokens.textMuted,
    height: '100%',
    paddingInline: spaceTokens.size4,
  },
  content: {
    transitionDuration: { default: motionTokens.durationStandard, ':is([data-swiping])': '0s' },
    transitionProperty: 'translate',
    transitionTimingFunction: motionTokens.easingStandard,
    translate: { default: 'none', ':is([data-swipe])': 'var(--swipe-x)' },
  },
})
