import { useRef, useState } from 'react'
import { useParams } from '@tanstack/react-router'
import { isRefusal } from '#frontend/live/rpc-error.ts'
import type { Bot } from '#modules/bot/data.ts'
import { botRecords } from '#modules/bot/records.ts'
import { directChatRecords } from '#modules/direct-chat/records.ts'
import { toastFailure } from '#src/backend/backend.ts'
import { useNativeView } from '#src/backend/modules/native-view.ts'
import { settleCommand } from '#src/backend/modules/settle-command.ts'
import { useBusy } from '#src/forms/use-busy.ts'
import { useNavigateTo } from '#src/navigation/navigation.ts'
import { shownName, toChatNativePerson } from '#src/people/looks/chat-person.ts'
import { underFreeName } from '#src/places/directory/free-bot-name.ts'
import { useAccountLookup } from '#src/places/directory/use-accounts.ts'
import { useRecords } from '#src/records/records-binding.tsx'
import { AddedBotCard } from './added-bot-card.tsx'
import { JoinScreenFrame } from './join-card.tsx'
import { LinkShield } from './link-shield.tsx'
import { SharedBotCard } from './shared-bot-card.tsx'
import { toSharedBot } from './shared-bot.ts'

/** Gives the person their own copy of a bot that somebody shared. */
export function AddBot() {
  const { code } = useParams({ from: '/bot/$code' })
  return (
    <LinkShield key={code} icon="bot" what="bot">
      <JoinScreenFrame>
        <BotCopy code={code} />
      </JoinScreenFrame>
    </LinkShield>
  )
}

function BotCopy({ code }: { readonly code: string }) {
  const navigateTo = useNavigateTo()
  const bot = useSharedBot(code)
  const { added, isAdding, add } = useAddBot(code, bot?.name ?? '')
  if (bot && added) return <AddedBotCard {...added} bot={bot} code={code} />
  return <SharedBotCard bot={bot} adding={isAdding} onAdd={add} onDismiss={() => navigateTo('/', { replace: true })} />
}

/** Nothing while it is read, null when the link doesn't work. */
function useSharedBot(code: string) {
  const { data, error } = useNativeView(botRecords, 'getTemplate', { code })
  const isGone = isRefusal(error)
  const { accounts, isSettled } = useAccountLookup(data ? [data.by] : NOBODY)
  if (!data) return isGone ? null : undefined
  if (!isSettled) return undefined
  const sharer = accounts.get(data.by)
  return toSharedBot(data, sharer ? shownName(toChatNativePerson(sharer)) : 'Someone')
}

const NOBODY: readonly string[] = []

type AddedBot = {
  /** Of the chat with it. */
  readonly dmId: string
  readonly placeId: string
}

/** Makes the copy and opens its chat. What was done already isn't done again after a failure. */
function useAddBot(code: string, name: string) {
  const bots = useRecords(botRecords).commands
  const chats = useRecords(directChatRecords).commands
  const made = useRef<Bot>(undefined)
  const [added, setAdded] = useState<AddedBot>()

  const makeAndOpen = async () => {
    made.current ??= await underFreeName(name, free => {
      const renamed = free === name ? {} : { name: free }
      return settleCommand(bots.installTemplate({ code, ...renamed }, { direct: true }))
    })
    const { id, placeId } = made.current
    const chat = await settleCommand(chats.open({ members: [{ id, kind: 'bot' }] }, { direct: true }))
    setAdded({ dmId: chat.id, placeId })
  }
  const [isAdding, add] = useBusy(async () => {
    await toastFailure(makeAndOpen(), "Couldn't add the bot.")
  })
  return { added, isAdding, add: () => void add() }
}
