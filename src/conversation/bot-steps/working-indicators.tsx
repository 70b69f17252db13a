import * as stylex from '@stylexjs/stylex'
import type { ReactNode } from 'react'
import { QuietButton, SmallButton } from '#design/button/button.tsx'
import { MwIcon } from '#design/icons/icon.tsx'
import { pulsingText } from '#design/steps/line-parts.tsx'
import { MwMessageIdeaNote } from '#design/steps/work-lines.tsx'
import { spinning } from '#design/styles/motion-styles.ts'
import { Meta } from '#design/type/text.tsx'

/** A bot is at work, and nothing has come of it yet. */
export const ThinkingIndicator = ({ label = 'Thinking' }: { readonly label?: string }) => (
  <MwMessageIdeaNote label={label} active />
)

type ReplyStatusLineProps = { readonly working?: boolean; readonly children: ReactNode }

/** Says what happens to a reply as a whole. */
export const ReplyStatusLine = ({ working = false, children }: ReplyStatusLineProps) => (
  <Meta as="p" className={stylex.props(working && pulsingText).className}>
    {children}
  </Meta>
)

/** Stands within a line of text. */
export const InlineSpinner = () => (
  <span aria-hidden="true" {...stylex.props(styles.inline)}>
    <MwIcon name="spinner" size="small" className={stylex.props(spinning).className} />
  </span>
)

export const StopButton = ({ onStop }: { readonly onStop: () => void }) => (
  <SmallButton onClick={onStop} className={asWideAsText}>
    <MwIcon name="stop" size="small" /> Stop
  </SmallButton>
)

export const UndoChangesButton = ({ onUndo }: { readonly onUndo: () => unknown }) => (
  <QuietButton onClick={onUndo} className={asWideAsText}>
    <MwIcon name="undo" size="small" /> Undo changes
  </QuietButton>
)

const styles = stylex.create({
  inline: { display: 'inline-flex', verticalAlign: 'middle' },
  button: { alignSelf: 'start', width: 'fit-content' },
})

const { className: asWideAsText } = stylex.props(styles.button)
