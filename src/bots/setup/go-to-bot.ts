import type { ModuleClient } from '#frontend/live/module-client.ts'
import type { Bot } from '#modules/bot/data.ts'
import { formatReference } from '#src/conversation/text/reference-links.ts'
import { arriveAt } from '#src/host/arrival.ts'
import { getDraft, setDraft } from '#src/host/drafts/drafts.ts'
import { waitHere } from '#src/lib/wait-here.ts'
import type { NavigateTo } from '#src/navigation/navigation.ts'
import { botAvatarSeeds } from '#src/people/avatars/bot-avatar-seeds.ts'
import { openBotChat } from '#src/places/directory/bot-chats.ts'

/** The open one. */
export type SetupServer = {
  readonly _id: string
  readonly channels: readonly { readonly _id: string; readonly name: string }[]
}

type GoToBot = {
  readonly client: ModuleClient
  readonly bot: Pick<Bot, 'id' | 'name' | 'face' | 'placeId'>
  readonly isNew: boolean
  readonly server: SetupServer | undefined
  /** The channel for which it was made. */
  readonly from: string
  readonly navigate: NavigateTo
}

/** Leads to where a bot is. A new one is greeted in the composer there, after whatever is written already. */
export async function goToBot({ client, bot, isNew, server, from, navigate }: GoToBot): Promise<void> {
  const { id, name, face, placeId } = bot
  if (face) botAvatarSeeds.set(id, face)

  const [kind, local = ''] = placeId.split(':')
  const isHere = kind === 'channel' && server?.channels.some(({ _id }) => _id === local)
  const channelId = isHere ? local : kind !== 'dm' && server && from ? from : undefined
  if (server && channelId) {
    if (isNew) {
      const written = getDraft(channelId).trimEnd()
      setDraft(channelId, `${written && `${written} `}${formatReference({ kind: 'bot', id, label: name })} `)
    }
    navigate(`/channels/${server._id}/${channelId}`)
    arriveAt(channelId) // mostly it is open already
  } else {
    const { answer: chatId, isHere: isWaiting } = await waitHere(kind === 'dm' ? local : openBotChat(client, id))
    if (!isWaiting) return
    navigate(`/channels/dms/${chatId}`)
  }
}
