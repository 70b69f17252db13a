import type { ContextType } from 'react'
import { searchFold } from '#kit/behaviours/fold-text.ts'
import type { CustomEmojiEntry } from '#src/conversation/emoji/custom-emoji-context.ts'
import { suggestCustomEmoji } from '#src/conversation/emoji/find-custom-emoji.ts'
import { emojiShortcode, searchEmoji } from '#src/conversation/emoji/search-emoji.ts'
import { type Reference, referenceKinds } from '#src/conversation/text/reference.ts'
import type { ReferenceContext } from '#src/conversation/text/reference-context.ts'
import type { AvatarMember } from '#src/people/avatars/avatar-member.ts'
import type { Mentionable } from '../message-view/view-composer.ts'
import { slashCommands } from './slash-commands.ts'

/** Something that can be put into the text. */
export type Suggestion = {
  readonly key: string
  readonly label: string
  readonly hint?: string
  readonly member?: AvatarMember
  /** Becomes a chip in the text. */
  readonly reference?: Reference
  /** Becomes plain text; the label does when neither is given. */
  readonly insert?: string
  readonly emoji?: string
}

/** A character that opens suggestions. */
export type ComposerTrigger = {
  readonly char: string
  /** Where it may stand; at the start of a word when left out. */
  readonly boundary?: 'word' | 'start'
  /** How much must be typed after it. */
  readonly minQuery?: number
  readonly search: (query: string) => readonly Suggestion[]
}

const MAX_SUGGESTIONS = 8

type Sources = {
  readonly mentionables: readonly Mentionable[]
  readonly references: ContextType<typeof ReferenceContext>
  readonly customEmoji: readonly CustomEmojiEntry[]
}

export function composerTriggers({ mentionables, references, customEmoji }: Sources): readonly ComposerTrigger[] {
  const here: Mentionable = { name: 'here', hint: 'People online now' }
  return [
    {
      char: '@',
      search: query =>
        [here, ...mentionables]
          .filter(({ name }) => startsWith(name, query))
          .slice(0, MAX_SUGGESTIONS)
          .map(member => suggestMember(member, member !== here)),
    },
    {
      char: '#',
      search: query =>
        (references.search?.(query, '#') ?? []).map(reference => ({
          key: `${reference.kind}:${reference.id}`,
          label: reference.label,
          hint: referenceKinds[reference.kind].noun,
          reference,
        })),
    },
    { char: ':', minQuery: 2, search: query => suggestEmoji(query, customEmoji) },
    {
      char: '/',
      boundary: 'start',
      search: query =>
        slashCommands
          .filter(({ usage }) => startsWith(usage, `/${query}`))
          .map(({ usage, hint, insert }) => ({ key: usage, label: usage, hint, insert })),
    },
  ]
}

const startsWith = (text: string, start: string) => searchFold(text).startsWith(searchFold(start))

function suggestMember(member: Mentionable, isSomebody: boolean): Suggestion {
  const { name, bot, hint = bot ? 'Bot' : undefined } = member
  const shown = { key: `@${name}`, label: name, ...(isSomebody && { member }) }
  const id = bot ? member.seed : member.id
  return isSomebody && id
    ? { ...shown, hint: bot ? 'Bot' : undefined, reference: { kind: bot ? 'bot' : 'person', id, label: name } }
    : { ...shown, hint, insert: `@${name} ` }
}

function suggestEmoji(query: string, customEmoji: readonly CustomEmojiEntry[]): readonly Suggestion[] {
  const own = suggestCustomEmoji(customEmoji, query).map(({ emoji }) => ({ emoji, label: emoji }))
  const standard = searchEmoji(query, MAX_SUGGESTIONS).map(({ emoji, label }) => ({
    emoji,
    label: emojiShortcode(label),
  }))
  return [...own, ...standard]
    .slice(0, MAX_SUGGESTIONS)
    .map(({ emoji, label }) => ({ key: emoji, label, insert: `${emoji} `, emoji }))
}
