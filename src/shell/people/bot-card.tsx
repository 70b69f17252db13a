import { use, useState } from 'react'
import { useRouter } from '@tanstack/react-router'
import { defaultToaster } from '#kit/overlays/toast/toaster.ts'
import type { BotTemplate } from '#modules/bot/data.ts'
import { botRecords } from '#modules/bot/records.ts'
import { messageRecords } from '#modules/message/records.ts'
import { backendUrl, failureMessage, serverPlaceId, toastFailure } from '#src/backend/backend.ts'
import { useModulesConnection } from '#src/backend/modules/modules-live.tsx'
import { settleCommand } from '#src/backend/modules/settle-command.ts'
import { BotProfileCard } from '#src/bots/profile/bot-profile-card.tsx'
import { ShareBotDialog } from '#src/bots/share/share-bot-dialog.tsx'
import { BotSetupContext } from '#src/channels/room/bot-setup-context.ts'
import { reserveInvitesFor } from '#src/channels/room/reserve-invites.ts'
import { LateConnectorList } from '#src/connectors/list/late-connector-list.tsx'
import { useKeyed } from '#src/lib/kept-keys.ts'
import { waitHere } from '#src/lib/wait-here.ts'
import { botAvatarSeeds } from '#src/people/avatars/bot-avatar-seeds.ts'
import { LabelledSection } from '#src/people/cards/member-card.tsx'
import { openBotChat } from '#src/places/directory/bot-chats.ts'
import type { ChatNativeBot } from '#src/places/directory/chat-bot.ts'
import { toPlaceId } from '#src/places/directory/place-id.ts'
import { useNames } from '#src/places/directory/use-names.ts'
import { useRecords } from '#src/records/records-binding.tsx'
import { refusedBots } from '../workspace/chat-only.ts'
import { useWorkspace } from '../workspace/workspace-state.ts'
import { BotModel } from './bot-model.tsx'
import type { FollowWays } from './follow-ways.ts'
import { useBotConnectors } from './use-bot-connectors.ts'
import { useBotFiles } from './use-bot-files.ts'
import { useBotHabits } from './use-bot-habits.ts'

type BotCardProps = {
  readonly bot: ChatNativeBot
  readonly follow?: FollowWays
  readonly onDismiss?: () => Promise<void>
  readonly onOpenComputer?: () => void
}

const direct = { direct: true } as const

/** Who a bot is, and all that can be done with it. */
export function BotCard({ bot, follow, onDismiss, onOpenComputer }: BotCardProps) {
  const { id, name, placeId, canEditModel: canEdit, canReadFiles } = bot
  const home = bot.home || bot.channel_id
  const { client } = useModulesConnection()
  const router = useRouter()
  const bots = useRecords(botRecords).commands
  const messages = useRecords(messageRecords).commands
  const keyed = useKeyed()
  const connectors = useBotConnectors(placeId)
  const files = useBotFiles(placeId)
  const habits = useBotHabits(id, placeId, canEdit)
  const share = useShareLink(id, () => ({
    connectors: connectors.items?.map(({ name: tool, url }) => ({ name: tool, url: withoutKey(url) })),
    routines: habits.routines?.map(({ text, time, timeZone }) => ({ text, time, timeZone })),
  }))
  const openSetup = use(BotSetupContext)
  const nameOf = useNames([bot.by_id])
  const { server, channel, room } = useWorkspace() ?? {}

  async function message() {
    const { answer: dmId, isHere } = await waitHere(toastFailure(openBotChat(client, id)))
    if (dmId !== undefined && isHere) await router.navigate({ to: '/channels/dms/$dmId', params: { dmId } })
  }
  async function changeFace(face: string) {
    const changed = await toastFailure(settleCommand(bots.update({ id, face }, direct)))
    if (changed) botAvatarSeeds.set(id, face)
  }
  async function remix(request: string) {
    const refusal = refusedBots(server, 'can_create_bots')
    if (refusal) throw new Error(refusal)
    // Nobody can write to a whole server, so a bot that is at home there is asked for where its card is open.
    const here = home.startsWith('server:') ? channel : undefined
    const sentTo = here ? toPlaceId(here._id, room?.name) : toPlaceId(placeId)
    const sent = { placeId: sentTo, text: `/bot remix ${name} ${request}` }
    const send = (requestId: string) => settleCommand(messages.send(sent, { ...direct, requestId }))
    return keyed('remix', send, { sent })
  }
  const isOfServer = server !== undefined && home === serverPlaceId(server._id)
  const isFollowed = follow?.target === `bot:${id}`
  return (
    <>
      <BotProfileCard
        {...bot}
        by={nameOf(bot.by_id)}
        {...habits}
        {...(canReadFiles && files)}
        modelSettings={<BotModel placeId={placeId} bot={bot} canEdit={canEdit} />}
        connectors={
          connectors.items?.length ? (
            <LabelledSection label="Connectors">
              <LateConnectorList connectors={connectors} fixed disabled={!canEdit} />
            </LabelledSection>
          ) : undefined
        }
        onFace={canEdit ? changeFace : undefined}
        onMessage={message}
        onRemix={remix}
        onEdit={canEdit ? () => toastFailure(Promise.try(openSetup, home, bot)) : undefined}
        onShare={canEdit ? share.open : undefined}
        onOpenComputer={onOpenComputer}
        onDismiss={onDismiss}
        leavesAll={isOfServer || (home === channel?._id && bot.groups.length > 0)}
        following={isFollowed}
        onFollow={follow && (() => (isFollowed ? follow.stop() : follow.start({ kind: 'bot', id, name })))}
      />
      {share.code !== undefined && (
        <ShareBotDialog
          name={name}
          link={share.code && new URL(backendUrl(`/b/${share.code}`), location.href).href}
          onCopy={link => navigator.clipboard.writeText(link)}
          onInvite={reserveInvitesFor(client, share.code)}
          onClose={share.close}
        />
      )}
    </>
  )
}

/** What an address carries besides its path is often the maker's own key. */
function withoutKey(url: string): string {
  const { origin, pathname } = new URL(url)
  return origin + pathname
}

type Equipment = Partial<Pick<BotTemplate, 'connectors' | 'routines'>>

/** The link with which others take a copy of the bot and what it works with. Its code is empty while it is made. */
function useShareLink(id: string, equipment: () => Equipment) {
  const bots = useRecords(botRecords).commands
  const [code, setCode] = useState<string>()
  const close = () => setCode(undefined)
  async function open() {
    setCode('')
    try {
      const made = await settleCommand(bots.shareTemplate({ id, ...equipment() }, direct))
      // A dialog that was closed meanwhile stays closed.
      setCode(shown => (shown === undefined ? undefined : made.code))
    } catch (error) {
      close()
      defaultToaster.error(failureMessage(error, "Couldn't make a share link."))
    }
  }
  return { code, open, close }
}
