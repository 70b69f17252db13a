import type { MessageReaction } from '../message-row/row-message.ts'

export type ReactionChip = {
  readonly reaction: MessageReaction
  /** Chips that were there from the start don't come in. */
  readonly phase: 'there' | 'coming' | 'leaving'
}

export const firstChips = (reactions: readonly MessageReaction[]): readonly ReactionChip[] =>
  reactions.map(reaction => ({ reaction, phase: 'there' }))

/** The chips for other reactions than before. One that has gone keeps its place while it leaves. */
export function nextChips(
  chips: readonly ReactionChip[],
  reactions: readonly MessageReaction[],
): readonly ReactionChip[] {
  const phases = new Map(chips.map(({ reaction, phase }) => [reaction.emoji, phase]))
  const isGone = ({ reaction }: ReactionChip) => reactions.every(({ emoji }) => emoji !== reaction.emoji)
  const next: ReactionChip[] = reactions.map(reaction => {
    const phase = phases.get(reaction.emoji) ?? 'coming'
    return { reaction, phase: phase === 'leaving' ? 'coming' : phase }
  })
  chips.forEach((chip, index) => {
    if (isGone(chip)) next.splice(index, 0, { ...chip, phase: 'leaving' })
  })
  return next
}
