import * as stylex from '@stylexjs/stylex'
import { type KeyboardEvent, type ReactNode, type SyntheticEvent, useState } from 'react'
import { focusStyles } from '#design/styles/focus-styles.ts'
import { colorTokens, cornerTokens } from '#design/tokens/tokens.stylex.ts'

/** Hides its content, which keeps its room, until somebody wants to see it. */
export function Spoiler({ children }: { readonly children?: ReactNode }) {
  const [isShown, setShown] = useState(false)
  if (isShown) {
    // Keeps the focus that it has: who reads by keyboard goes on from here.
    return (
      <span tabIndex={-1} {...stylex.props(focusStyles.ring, styles.spoiler, styles.shown)}>
        {children}
      </span>
    )
  }
  const show = (event: SyntheticEvent) => {
    event.preventDefault()
    event.stopPropagation() // around it may be a link, or a card that opens
    setShown(true)
  }
  const handleKey = (event: KeyboardEvent) => {
    if (event.key === 'Enter' || event.key === ' ') show(event)
  }
  return (
    <span
      role="button"
      tabIndex={0}
      aria-label="Spoiler, click to show"
      data-spoiler=""
      onClick={show}
      onKeyDown={handleKey}
      {...stylex.props(focusStyles.ring, styles.spoiler, styles.hidden)}
    >
      <span {...stylex.props(styles.content)}>{children}</span>
    </span>
  )
}

const styles = stylex.create({
  spoiler: { borderRadius: cornerTokens.cornerSmall, boxDecorationBreak: 'clone' },
  shown: { backgroundColor: colorTokens.backgroundNeutralTint },
  hidden: { backgroundColor: colorTokens.backgroundConcealed, cursor: 'pointer', userSelect: 'none' },
  content: { visibility: 'hidden' },
})
