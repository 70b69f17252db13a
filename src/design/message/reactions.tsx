import * as stylex from '@stylexjs/stylex'
import type { ComponentProps, ReactNode } from 'react'
import { Button, type ButtonProps } from '../button/button.tsx'
import { Toggle } from '../choices/toggle.tsx'
import { MwIcon } from '../icons/icon.tsx'
import { RollingNumber } from '../indicators/rolling-number.tsx'
import { mergeClassName } from '../styles/class-names.ts'
import { styled } from '../styles/styled.tsx'
import { rowMarker } from '../tokens/markers.stylex.ts'
import { spaceTokens } from '../tokens/tokens.stylex.ts'
import { reactionsMarker } from './message.stylex.ts'

export const MwMessageReactions = styled('div', () => stylex.props(styles.reactions, reactionsMarker), {
  role: 'group',
  'aria-label': 'Reactions',
})

type ReactionProps = Omit<ComponentProps<typeof Toggle>, 'children'> & {
  readonly emoji: ReactNode
  readonly count: number
}

/** An emoji and how many people chose it; pressed when the person did. */
export const MwMessageReaction = ({ emoji, count, ...rest }: ReactionProps) => (
  <Toggle {...rest} variant="soft" size="extra-small" tone="accent">
    <span {...stylex.props(styles.emoji)}>{emoji}</span>
    <RollingNumber value={count} />
  </Toggle>
)

export const MwMessageAddReactionButton = ({ className, children, ...rest }: ButtonProps) => (
  <Button
    aria-label="Add reaction"
    {...rest}
    tone="muted"
    variant="secondary"
    size="icon-extra-small"
    className={mergeClassName(addButton, className)}
  >
    {children ?? <MwIcon name="emoji" size="small" />}
  </Button>
)

const HOVERED = ':is(:hover, [data-preview~="hover"])'

const styles = stylex.create({
  reactions: { alignItems: 'center', display: 'flex', flexWrap: 'wrap', gap: spaceTokens.size1 },
  emoji: { display: 'inline-block', fontSize: 'var(--mw-semantic-font-size-15)', lineHeight: 1 },
  addButton: {
    opacity: {
      default: 0,
      [stylex.when.ancestor(HOVERED, rowMarker)]: 1,
      [stylex.when.ancestor(HOVERED, reactionsMarker)]: 1,
      ':is(:focus-visible, [data-open])': 1,
    },
    // With a condition it wins over the button's own.
    transitionProperty: { default: null, ':is(*)': 'background-color, box-shadow, scale, opacity' },
  },
})

const { className: addButton } = stylex.props(styles.addButton)
