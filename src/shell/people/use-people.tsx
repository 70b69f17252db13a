import { use, useMemo } from 'react'
import { botRecords } from '#modules/bot/records.ts'
import { defaultToaster } from '#kit/overlays/toast/toaster.ts'
import { failureMessage, isNetworkFailure, serverPlaceId } from '#src/backend/backend.ts'
import { settleCommand } from '#src/backend/modules/settle-command.ts'
import { BotSetupContext } from '#src/channels/room/bot-setup-context.ts'
import { useSteady } from '#src/lib/use-steady.ts'
import { useRecords } from '#src/records/records-binding.tsx'
import { refusedBots } from '../workspace/chat-only.ts'
import type { WorkspaceState } from '../workspace/workspace-state.ts'
import type { PeopleProps, YourBot } from './people-props.ts'
import { botRows, type MemberRow, peopleRows } from './people-rows.ts'
import { type CardRoom, profileCards } from './profile-cards.tsx'

const NONE: readonly never[] = []

/** Who is in the open place, and what can be done about it. What hasn't changed stays the same object. */
export function usePeople(workspace: WorkspaceState): PeopleProps {
  const {
    me,
    people,
    audience,
    dm,
    server,
    channel,
    ownBots,
    room,
    isBlocked,
    startDm,
    toggleBlock,
    follow,
    openComputer,
    setDialog,
  } = workspace
  const { online, bots, moods, dismiss, isBotListKnown = false } = room ?? {}
  const openBotSetup = use(BotSetupContext)
  const { join } = useRecords(botRecords).commands

  const cards = useMemo(
    () => profileCards({ me, dm, server, people, isBlocked, startDm, toggleBlock, follow, openComputer }),
    [me, dm, server, people, isBlocked, startDm, toggleBlock, follow, openComputer],
  )
  const rows = useMemo(
    () => peopleRows({ me, people: audience, online, personCard: id => cards.personCard({ online, bots: NONE }, id) }),
    [me, audience, online, cards],
  )
  const members = useMemo(() => {
    const botCard = (id: string, name: string) => cards.botCard({ online, bots, dismiss }, id, name)
    return [...rows, ...botRows({ bots, moods, botCard })]
  }, [rows, online, bots, moods, dismiss, cards])
  const yourBots = useMemo(
    () => (server && channel ? absentBots(ownBots, server, bots ?? NONE) : undefined),
    [server, channel, ownBots, bots],
  )

  const ways = useSteady({
    onMember({ id }: MemberRow) {
      if (id !== undefined && id !== me.id) startDm(id)
    },
    onSetupBot: () => channel && void openBotSetup(channel._id),
    onAddPeople: () => dm?.group && setDialog({ kind: 'addToGroup', dm }),
    async onAddBot(id: string) {
      if (!channel) return
      const refusal = refusedBots(server, 'can_create_bots')
      if (refusal) return void defaultToaster(refusal)
      const name = yourBots?.find(bot => bot.id === id)?.name ?? 'that bot'
      try {
        await settleCommand(join({ id, placeId: `channel:${channel._id}` }, { direct: true }))
      } catch (error) {
        const unanswered = `Couldn't add ${name}. Try again.`
        defaultToaster.error(isNetworkFailure(error) ? unanswered : failureMessage(error, unanswered))
      }
    },
  })
  const isGroup = dm?.group !== undefined && dm.group !== null
  const isChannel = yourBots !== undefined
  return useMemo(() => {
    const { onMember, onSetupBot, onAddPeople, onAddBot } = ways
    return {
      members,
      areBotsLoading: !isBotListKnown,
      onMember,
      ...(isGroup && { onAddPeople }),
      ...(isChannel && { onSetupBot, yourBots, onAddBot: (id: string) => void onAddBot(id) }),
    }
  }, [members, isBotListKnown, ways, isGroup, isChannel, yourBots])
}

/** The person's bots that belong to the server and aren't in the open channel. */
function absentBots(
  bots: WorkspaceState['ownBots'],
  server: NonNullable<WorkspaceState['server']>,
  present: NonNullable<CardRoom['bots']>,
): YourBot[] {
  const homes = new Set([serverPlaceId(server._id), ...server.channels.map(({ _id }) => _id)])
  const isPresent = (id: string) => present.some(bot => bot.id === id)
  return bots
    .filter(({ id, home }) => homes.has(home) && !isPresent(id))
    .map(({ id, name, prompt: job }) => ({ id, name, job }))
}
