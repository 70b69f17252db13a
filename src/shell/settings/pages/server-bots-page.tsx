import * as stylex from '@stylexjs/stylex'
import { Card } from '#design/card/card.tsx'
import { MwStack } from '#design/layout/stacks.tsx'
import { LoadFailed } from '#design/states/load-failed.tsx'
import { botRecords } from '#modules/bot/records.ts'
import { useNativeView } from '#src/backend/modules/native-view.ts'
import { closeSettings } from '#src/navigation/settings-location.ts'
import { toPlaceId } from '#src/places/directory/place-id.ts'
import { BotList } from '#src/settings/bots/bot-list.tsx'
import { WalletPanel } from '#src/settings/wallet/wallet-panel.tsx'
import { profileCards } from '../../people/profile-cards.tsx'
import { BackButton } from './back-button.tsx'
import type { ServerPageProps } from '../settings-page-props.ts'
import { BotAccess } from './target-access.tsx'

/** The bots of the open place, and each by itself. */
export function ServerBotsPage({ workspace, server, picked, onPick }: ServerPageProps) {
  const { room, channel, dm, openSetup } = workspace
  const bots = room?.bots ?? []
  const placeId = channel && toPlaceId(channel._id, room?.name)
  const { data, error, refresh } = useNativeView(
    botRecords,
    'listInPlace',
    placeId ? { placeId, limit: 100 } : undefined,
  )
  const bot = bots.find(({ id }) => id === picked)
  if (bot)
    return (
      <MwStack gap={6}>
        <BackButton onClick={() => onPick()}>Back to the bots</BackButton>
        <Card padding="none" {...stylex.props(styles.box)}>
          {profileCards(workspace).botCard(room ?? undefined, bot.id, bot.name)}
        </Card>
        {workspace.can('can_manage_roles') && <BotAccess workspace={workspace} server={server} target={bot} />}
        <WalletPanel walletId={`bot:${bot.id}`} />
      </MwStack>
    )

  if (placeId && !data) return error && <LoadFailed what="the bots" onRetry={() => void refresh()} />
  const make = (channelId: string) => {
    closeSettings()
    openSetup(channelId)
  }
  return (
    <div data-setting="server-bots">
      <BotList
        description="Bots in this server. Open one to change its setup, access or credits."
        bots={bots.map(({ id, name, prompt, paused }) => ({
          id,
          member: { name, bot: true, seed: id },
          where: prompt,
          paused,
        }))}
        onOpen={onPick}
        onMake={channel && !dm ? () => make(channel._id) : undefined}
      />
    </div>
  )
}

/** As wide as the card of a bot, whose banner reaches its edges. */
const styles = stylex.create({ box: { alignSelf: 'start', overflow: 'clip' } })
