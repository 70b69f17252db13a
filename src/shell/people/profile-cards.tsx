import { type ReactNode, Suspense } from 'react'
import { toastFailure } from '#src/backend/backend.ts'
import type { RowMessage } from '#src/conversation/message-row/row-message.ts'
import { MemberCard } from '#src/people/cards/member-card.tsx'
import type { ChatNativeBot } from '#src/places/directory/chat-bot.ts'
import type { WorkspaceState } from '../workspace/workspace-state.ts'
import { BotCard } from './late-people.ts'
import type { FollowWays } from './follow-ways.ts'
import { PersonCard } from './person-card.tsx'

export type CardRoom = {
  readonly online?: readonly string[]
  readonly bots?: readonly ChatNativeBot[]
  readonly dismiss?: (bot: ChatNativeBot) => Promise<void>
}

type CardsInput = Pick<WorkspaceState, 'me' | 'dm' | 'server' | 'people' | 'isBlocked' | 'startDm' | 'toggleBlock'> & {
  readonly openComputer?: (botId: string) => void
  readonly follow?: FollowWays
}

/** Makes the cards of whoever is in a place, or has written there. */
export function profileCards(input: CardsInput) {
  const { me, dm, server, people, isBlocked, startDm, toggleBlock, openComputer, follow } = input

  const personCard = (room: CardRoom | undefined, id: string): ReactNode => (
    <PersonCard
      id={id}
      person={people.find(person => person.id === id)}
      isMe={id === me.id}
      online={id === me.id || (room?.online?.includes(id) ?? false)}
      member={server?.members.find(member => member.id === id)}
      inServer={!dm && server !== undefined}
      owner={server?.owner_id === id}
      blocked={isBlocked(id)}
      follow={follow}
      onMessage={() => startDm(id)}
      onToggleBlock={name => toggleBlock(id, name)}
    />
  )
  const botCard = (room: CardRoom | undefined, id: string, name: string): ReactNode => {
    const bot = room?.bots?.find(known => known.id === id)
    if (!bot) {
      const asleep = { name, bot: true, seed: id, mood: 'asleep' }
      return <MemberCard member={asleep} lines={['Dismissed from this channel']} />
    }
    // Sent out of a chat of two, a bot from elsewhere would leave the person alone.
    const dismiss = dm?.bot && bot.home !== dm.id ? undefined : room?.dismiss
    return (
      // Without it, a card whose code is on its way would take the whole conversation from sight.
      <Suspense>
        <BotCard
          bot={bot}
          follow={follow}
          // Only who made a bot can send it away, and see its computer.
          onDismiss={dismiss && bot.canEditModel ? () => toastFailure(dismiss(bot)) : undefined}
          onOpenComputer={openComputer && bot.canEditModel ? () => openComputer(id) : undefined}
        />
      </Suspense>
    )
  }
  return {
    personCard,
    botCard,
    /** The card of whoever wrote a message. Workers have none. */
    profile:
      (room: CardRoom | undefined) =>
      ({ author, authorId }: Pick<RowMessage, 'author' | 'authorId'>): ReactNode => {
        if (!authorId || author.worker) return undefined
        return author.bot ? botCard(room, authorId, author.name) : personCard(room, authorId)
      },
  }
}
