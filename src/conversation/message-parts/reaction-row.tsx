import * as stylex from '@stylexjs/stylex'
import { useState } from 'react'
import { MwMessageAddReactionButton, MwMessageReaction, MwMessageReactions } from '#design/message/reactions.tsx'
import { iconSizeTokens, motionTokens, spaceTokens } from '#design/tokens/tokens.stylex.ts'
import { CustomEmoji } from '../emoji/custom-emoji.tsx'
import { EmojiPicker } from '../emoji/emoji-picker.tsx'
import type { MessageReaction } from '../message-row/row-message.ts'
import { firstChips, nextChips, type ReactionChip } from './reaction-chips.ts'

type ReactionRowProps = {
  readonly reactions: readonly MessageReaction[]
  /** Adds this person's reaction, or takes it back. Without it the reactions are only shown. */
  readonly onReact?: (emoji: string) => void
}

/** How people answered a message without words. */
export function ReactionRow({ reactions, onReact }: ReactionRowProps) {
  const [known, setKnown] = useState(reactions)
  const [chips, setChips] = useState(() => firstChips(reactions))
  if (known !== reactions) {
    setKnown(reactions)
    setChips(nextChips(chips, reactions))
  }
  if (chips.length === 0) return null
  const drop = (chip: ReactionChip) => setChips(latest => latest.filter(other => other !== chip))
  return (
    <MwMessageReactions>
      {chips.map(chip => (
        <span
          key={chip.reaction.emoji}
          inert={chip.phase === 'leaving'}
          onAnimationEnd={event => {
            if (chip.phase === 'leaving' && event.target === event.currentTarget) drop(chip)
          }}
          {...stylex.props(styles.chip, phases[chip.phase])}
        >
          <Chip reaction={chip.reaction} onReact={onReact} />
        </span>
      ))}
      {onReact && (
        <EmojiPicker align="start" onPick={onReact}>
          <MwMessageAddReactionButton />
        </EmojiPicker>
      )}
    </MwMessageReactions>
  )
}

type ChipProps = { readonly reaction: MessageReaction } & Pick<ReactionRowProps, 'onReact'>

function Chip({ reaction: { emoji, count, mine, names }, onReact }: ChipProps) {
  const who = namesOf(names)
  return (
    <MwMessageReaction
      emoji={<CustomEmoji emoji={emoji} {...stylex.props(styles.image)} />}
      count={count}
      pressed={mine}
      disabled={!onReact}
      aria-label={`${emoji} ${count}: ${who}`}
      title={`${who} reacted with ${emoji}`}
      data-follow-ignore=""
      data-agent-confirm="Reacts to this message as you"
      onMouseDown={event => event.preventDefault()} // who writes below goes on there
      onPressedChange={() => onReact?.(emoji)}
    />
  )
}

const MAX_NAMES = 3

const namesOf = (names: readonly string[]) =>
  names.slice(0, MAX_NAMES).join(', ') + (names.length > MAX_NAMES ? ` and ${names.length - MAX_NAMES} more` : '')

// They grow out of nothing and back, so that their neighbours make room smoothly.
const NOTHING = { marginInlineEnd: `calc(${spaceTokens.size1} * -1)`, opacity: 0, scale: 0.5, width: 0 }
const grow = stylex.keyframes({ from: NOTHING })
const shrink = stylex.keyframes({ to: NOTHING })

const styles = stylex.create({
  chip: { display: 'inline-flex', interpolateSize: 'allow-keywords' },
  image: { height: iconSizeTokens.sizeWidthMedium, width: iconSizeTokens.sizeWidthMedium },
})

const moving = {
  animationDuration: motionTokens.durationStandard,
  animationFillMode: 'both',
  animationTimingFunction: motionTokens.easingStandard,
}
const phases = stylex.create({
  there: {},
  coming: { ...moving, animationName: grow },
  leaving: { ...moving, animationName: shrink },
})
