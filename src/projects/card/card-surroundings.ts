import type { ReactNode } from 'react'
import type { Card } from '#modules/card/data.ts'
import type { Attachment } from './card-links.ts'

export type CardPerson = {
  readonly id: string
  readonly name: string
  readonly kind: 'person' | 'bot'
  /** The maker of a bot, if that is known. */
  readonly madeBy?: string
}

/** What the rest of the project tells about a card, and the ways from there. */
export type CardSurroundings = {
  readonly people: readonly CardPerson[]
  readonly whoIs: (id: string) => string | undefined
  readonly threads: readonly { readonly id: string; readonly title: string }[]
  readonly threadTitle: (threadId: string) => string | undefined
  readonly threadMark?: (threadId: string) => ReactNode
  readonly threadPullRequest?: (threadId: string) => ReactNode
  /** What can be attached. */
  readonly attachments: readonly Attachment[]
  readonly onOpenAttachment?: (attachment: Attachment) => void
  readonly sourcePlaceName?: (placeId: string) => string | undefined
  readonly onOpenSourceMessage?: (source: { readonly messageId: string; readonly placeId: string }) => void
  readonly onOpenThread?: (threadId: string) => void
  /** Fails when no thread could be started. */
  readonly onStartThread?: (card: Card) => Promise<void>
}

type OwnerLook = Pick<CardPerson, 'name' | 'kind'> & {
  /** The name of a bot's maker. */
  readonly madeBy?: string
}

/** Who a card belongs to, also when they are no longer among the people. */
export function cardOwnerLook(
  { owner }: Pick<Card, 'owner'>,
  { people, whoIs }: Pick<CardSurroundings, 'people' | 'whoIs'>,
): OwnerLook | undefined {
  if (!owner) return undefined
  const { kind, id } = owner
  const name = whoIs(id) ?? (kind === 'bot' ? 'A bot' : 'Someone')
  const madeBy = kind === 'bot' ? people.find(person => person.id === id)?.madeBy : undefined
  return { name, kind, ...(madeBy && { madeBy: whoIs(madeBy) ?? 'someone' }) }
}
