import type { AvatarMember } from '#src/people/avatars/avatar-member.ts'
import type { ChatNativePerson } from '#src/people/looks/chat-person.ts'
import { mentionableLook } from '#src/people/looks/member-look.ts'
import type { ChatNativeBot } from '#src/places/directory/chat-bot.ts'

type Mentionables = {
  readonly people: readonly ChatNativePerson[]
  /** Of the place. */
  readonly bots: readonly ChatNativeBot[]
  /** The person's own, which come into a chat when they are named. */
  readonly reachableBots: readonly ChatNativeBot[]
}
type Mentionable = AvatarMember & { readonly hint?: string }

/** Who can be named in a conversation. */
export function mentionablesOf({ people, bots, reachableBots }: Mentionables): readonly Mentionable[] {
  const absent = reachableBots.filter(({ id }) => !bots.some(bot => bot.id === id))
  return [
    ...people.map(mentionableLook),
    ...[...bots, ...absent].map(({ id, name, prompt }) => ({ name, bot: true, seed: id, hint: prompt })),
  ]
}
