import { storedChoice } from './stored-choice.ts'
import { useStore } from '#src/lib/use-store.ts'

export const defaultReactions = ['👍', '❤️', '😂', '🎉', '🔥', '👀', '😮', '😢'] as const

const MAX_KEPT = 24

const recent = storedChoice('quorvex/emoji-recent', (stored): readonly string[] =>
  Array.isArray(stored) ? stored.filter(emoji => typeof emoji === 'string') : [],
)

const isStandard = (emoji: string) => !emoji.startsWith(':')

/** What was picked last, filled up with emoji that people often need. */
export const readRecentEmoji = (count = 8, keep: (emoji: string) => boolean = isStandard): readonly string[] =>
  fillUp(recent.get(), count, keep)

const fillUp = (picked: readonly string[], count: number, keep: (emoji: string) => boolean) =>
  Array.from(new Set([...picked.filter(keep), ...defaultReactions])).slice(0, count)

export const useRecentEmoji = (count = 8): readonly string[] => fillUp(useStore(recent), count, isStandard)

/** Notes that an emoji was picked. */
export const pushRecentEmoji = (emoji: string): void =>
  recent.set([emoji, ...recent.get().filter(other => other !== emoji)].slice(0, MAX_KEPT))
