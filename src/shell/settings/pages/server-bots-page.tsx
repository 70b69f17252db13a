import { Button } from '#design/button/button.tsx'
import { Card } from '#design/card/card.tsx'
import { MwIcon } from '#design/icons/icon.tsx'
import { MwStack } from '#design/layout/stacks.tsx'
import { closeSettings } from '#src/navigation/settings-location.ts'
import { BotList } from '#src/settings/bots/bot-list.tsx'
import { profileCards } from '../../people/profile-cards.tsx'
import type { ServerPageProps } from '../settings-page-props.ts'

/** The bots of the open place, and each by itself. */
export function ServerBotsPage({ workspace, picked, onPick }: ServerPageProps) {
  const { room, channel, dm, setSetupFor } = workspace
  const bots = room?.bots ?? []
  const bot = bots.find(({ id }) => id === picked)
  if (bot)
    return (
      <MwStack gap={4} align="start">
        <Button type="button" variant="ghost" size="small" onClick={() => onPick()}>
          <MwIcon name="back" />
          Back to the bots
        </Button>
        <Card>{profileCards(workspace).botCard(room ?? undefined, bot.id, bot.name)}</Card>
      </MwStack>
    )

  const make = (channelId: string) => {
    closeSettings()
    setSetupFor(channelId)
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
