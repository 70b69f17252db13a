import { LoadFailed } from '#design/states/load-failed.tsx'
import { botRecords } from '#modules/bot/records.ts'
import { toastFailure } from '#src/backend/backend.ts'
import { useModulesConnection } from '#src/backend/modules/modules-live.tsx'
import { useNativeView } from '#src/backend/modules/native-view.ts'
import { waitHere } from '#src/lib/wait-here.ts'
import { closeSettings } from '#src/navigation/settings-location.ts'
import { openBotChat } from '#src/places/directory/bot-chats.ts'
import { useAllChannels } from '#src/places/directory/use-all-channels.ts'
import { BotList } from '#src/settings/bots/bot-list.tsx'
import { ownBotRows } from '../../sidebar/direct-chat-sidebar.tsx'
import type { UserPageProps } from '../settings-page-props.ts'

export function OwnBotsPage({ workspace }: UserPageProps) {
  const { ownBots, servers, openFromInbox } = workspace
  const { client } = useModulesConnection()
  const { data, error, refresh } = useNativeView(botRecords, 'list', { limit: 100 })
  const channels = useAllChannels().data ?? []

  /** To where it stays; a bot without a channel of its own is met in its direct chat. */
  async function go(botId: string) {
    const home = ownBots.find(({ id }) => id === botId)?.home
    const channel = channels.find(({ _id }) => _id === home)
    if (channel) {
      closeSettings()
      return openFromInbox({ room: channel.server_id, channelId: channel._id })
    }
    const { answer: chatId, isHere } = await waitHere(toastFailure(openBotChat(client, botId)))
    if (chatId === undefined || !isHere) return
    closeSettings()
    openFromInbox({ room: `dm:${chatId}`, channelId: chatId })
  }
  if (!data) return error && <LoadFailed what="your bots" onRetry={() => void refresh()} />
  return (
    <div data-setting="bots">
      <BotList bots={ownBotRows(ownBots, channels, servers)} openLabel="Go to" onOpen={id => void go(id)} />
    </div>
  )
}
