import { use } from 'react'
import { botRecords } from '#modules/bot/records.ts'
import { defaultToaster } from '#kit/overlays/toast/toaster.ts'
import { failureMessage, isNetworkFailure } from '#src/backend/backend.ts'
import { settleCommand } from '#src/backend/modules/settle-command.ts'
import { BotSetupContext } from '#src/channels/room/bot-setup-context.ts'
import { useRecords } from '#src/records/records-binding.tsx'
import type { WorkspaceState } from '../workspace/workspace-state.ts'
import type { PeopleProps, YourBot } from './people-props.ts'
import { type PeopleRoom, peopleRows } from './people-rows.ts'
import { type CardRoom, profileCards } from './profile-cards.tsx'

/** Who is in the open place, and what can be done about it. */
export function usePeople(workspace: WorkspaceState): PeopleProps {
  const { me, people, dm, server, channel, ownBots, startDm, setDialog } = workspace
  const room: (PeopleRoom & CardRoom) | undefined = workspace.room ?? undefined
  const openBotSetup = use(BotSetupContext)
  const { join } = useRecords(botRecords).commands
  const cards = profileCards(workspace)

  const yourBots = server && channel ? absentBots(ownBots, server, room?.bots ?? []) : undefined
  async function addBot(id: string, channelId: string) {
    const name = yourBots?.find(bot => bot.id === id)?.name ?? 'that bot'
    try {
      await settleCommand(join({ id, placeId: `channel:${channelId}` }, { direct: true }))
    } catch (error) {
      const unanswered = `Couldn't add ${name}. Try again.`
      defaultToaster.error(isNetworkFailure(error) ? unanswered : failureMessage(error, unanswered))
    }
  }
  return {
    members: peopleRows({
      me,
      people,
      room,
      personCard: id => cards.personCard(room, id),
      botCard: (id, name) => cards.botCard(room, id, name),
    }),
    onMember: ({ id }) => id !== undefined && id !== me.id && startDm(id),
    ...(dm?.group && { onAddPeople: () => setDialog({ kind: 'addToGroup', dm }) }),
    ...(server &&
      channel && {
        onSetupBot: () => void openBotSetup(channel._id),
        yourBots,
        onAddBot: id => void addBot(id, channel._id),
      }),
  }
}

/** The person's bots that belong to the server and aren't in the open channel. */
function absentBots(
  bots: WorkspaceState['ownBots'],
  server: NonNullable<WorkspaceState['server']>,
  present: CardRoom['bots'],
): YourBot[] {
  const homes = new Set([server._id, ...server.channels.map(({ _id }) => _id)])
  const isPresent = (id: string) => present.some(bot => bot.id === id)
  return bots
    .filter(({ id, home }) => homes.has(home) && !isPresent(id))
    .map(({ id, name, prompt: job }) => ({ id, name, job }))
}
