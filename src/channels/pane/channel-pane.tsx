import { Suspense, use, useCallback, useState } from 'react'
import { lateScreen } from '#design/states/late-screen.tsx'
import { moderationRecords } from '#modules/moderation/records.ts'
import { callContract, COMPOSER_MAX_CHARS, message as messageContract, toastFailure } from '#src/backend/backend.ts'
import { useModulesConnection } from '#src/backend/modules/modules-live.tsx'
import { uploadFile } from '#src/backend/uploads/upload-file.ts'
import type { BotReply } from '#modules/message/bot-reply.ts'
import { useIsTimedOut } from '#src/conversation/composer/timeout.ts'
import { NoBotsContext } from '#src/conversation/text/bot-silence-context.ts'
import { mentionsName } from '#src/lib/mentions.ts'
import { waitHere } from '#src/lib/wait-here.ts'
import { useNavigateTo, usePathname } from '#src/navigation/navigation.ts'
import { useMemberLook } from '#src/people/looks/member-look.ts'
import { toPlaceId } from '#src/places/directory/place-id.ts'
import { useRecords } from '#src/records/records-binding.tsx'
import type { ForumSettings } from '../forum/forum-pane.tsx'
import type { MessageViewProps } from '../message-view/message-view-props.ts'
import { MessageView } from '../message-view/message-view.tsx'
import type { ChatNativeMessage } from '../messages/chat-message.ts'
import { createHelperBot, runBotCommand } from '../room/bot-commands.ts'
import { BotSetupContext } from '../room/bot-setup-context.ts'
import type { ChatRoom } from '../room/chat-room.ts'
import type { FoundSource } from '../room/use-catch-up.ts'
import { sendMessageReport } from './report-message.ts'
import type { Person } from './to-row-message.ts'
import { useCopyLink } from './use-copy-link.ts'
import { usePaneRows } from './use-pane-rows.ts'

/** What the screen around the pane hands on to the view as it is. */
type FromScreen =
  | 'closed'
  | 'mentionables'
  | 'profile'
  | 'intro'
  | 'heading'
  | 'titleHidden'
  | 'titleIcon'
  | 'titleControl'
  | 'composerLabel'
  | 'leading'
  | 'trailing'
  | 'onInvite'
  | 'onStartProject'
  | 'welcome'
  | 'welcomeDone'
  | 'onWelcomeStep'
  | 'serverName'
  | 'moderate'
  | 'onShowPins'
  | 'onThread'
  | 'onCreateCard'
  | 'cardFor'
  | 'onOpenCard'

export type ChannelPaneProps = Pick<MessageViewProps, FromScreen> & {
  readonly room: ChatRoom
  readonly me: Person
  /** The place. Of a direct chat it is the chat's own id. */
  readonly channel: { readonly _id: string; readonly name: string; readonly topic?: string }
  /** By which the view keeps drafts and what has arrived. */
  readonly viewId?: string
  /** True for a chat with one person or bot. */
  readonly dm?: boolean | 'group'
  readonly thread?: boolean
  /** A bot is being set up here. */
  readonly setup?: boolean
  readonly guest?: boolean
  /** The name of the bot for which every message is. */
  readonly addressedBot?: string
  readonly canPin?: boolean
  /** Opens a message that a catch-up leads to. */
  readonly onCatchupSource?: (found: FoundSource) => void
  /** The channel is a forum. */
  readonly forum?: ForumSettings
}

const ForumPane = lateScreen(async () => (await import('../forum/forum-pane.tsx')).ForumPane)
const ForwardMessageDialog = lateScreen(async () => (await import('./forward-message.tsx')).ForwardMessageDialog)
const ReportDialog = lateScreen(async () => (await import('#src/forms/report-dialog.tsx')).ReportDialog)

/** The conversation of a channel, a thread or a direct chat; of a forum its posts. */
export function ChannelPane({ forum, ...props }: ChannelPaneProps) {
  if (!forum) return <ConversationPane {...props} />
  const { channel, leading, trailing } = props
  return (
    <Suspense fallback={null}>
      <ForumPane
        {...forum}
        {...{ leading, trailing }}
        channelId={channel._id}
        name={channel.name}
        topic={channel.topic}
      />
    </Suspense>
  )
}

type Reported = {
  readonly id: string
  readonly name: string
  /** As it was then: its author may take it away before the report is written. */
  readonly message: ChatNativeMessage | undefined
}

/** The messages, with all that can be done there. */
function ConversationPane(props: ChannelPaneProps) {
  const { room, me, channel, dm = false, thread = false, setup = false, guest = false, addressedBot } = props
  const { canPin = false, onCatchupSource, serverName, ...fromScreen } = props
  const { closed } = fromScreen
  const { _id: id, name, topic } = channel
  const { bots, botIdentities, messages } = room
  const { client } = useModulesConnection()
  const navigate = useNavigateTo()
  const path = usePathname()
  const memberLook = useMemberLook()
  const setUpBot = use(BotSetupContext)
  const noBots = use(NoBotsContext)
  const copyLink = useCopyLink()
  const [forwardedId, setForwardedId] = useState<string>()
  const [reported, setReported] = useState<Reported>()
  const { reportMessage } = useRecords(moderationRecords).commands
  const isMuted = useIsTimedOut()
  const rows = usePaneRows(room, me, { id, name, dm: Boolean(dm), thread, setup })
  const place = dm ? `dm:${id}` : id

  const send: MessageViewProps['onSend'] = (text, files, replyTo, gif) => {
    const label = dm ? `${dm === 'group' ? 'in' : 'to'} ${name}` : `in #${name}`
    const where = { label, show: () => navigate(path) }
    return room.send({ text: addressed(text, addressedBot), files, replyTo, where, gif })
  }
  const meet = async (text: string) => {
    if (guest || /^\s*\/bot\s*$/i.test(text)) return setUpBot(place)
    if (noBots) throw new Error(noBots)
    if (!dm) return runBotCommand(client, id, room.name, text, bots)
    const { answer, isHere } = await waitHere(createHelperBot(client, id, text, room.name))
    if (isHere) navigate(`/channels/dms/${answer.dmId}`)
  }
  const openMessage = async (messageId: string, at: number) => {
    const placeId = toPlaceId(id, room.name)
    // A notice knows when it was written, not when the message was that it tells of.
    const found = messages.some(message => message.id === messageId)
      ? undefined
      : await callContract(client, messageContract, 'get', { id: messageId, placeId }).catch(() => undefined)
    room.jump(id, messageId, found ? Date.parse(found.at) : at)
  }

  const botOf = useCallback((botId: string) => botIdentities.find(bot => bot.id === botId), [botIdentities])
  const { id: myId } = me
  const canUndo = useCallback(
    (botId: string, reply: BotReply) => reply.for_id === myId || botOf(botId)?.canEditModel === true,
    [botOf, myId],
  )
  const waitingOn = useCallback(
    (botId: string, reply: BotReply) => {
      const maker = botOf(botId)?.by_id
      if (reply.for_id === myId || maker === myId) return undefined
      return maker && maker !== reply.for_id ? `${reply.for} or ${memberLook(maker, maker).name}` : reply.for
    },
    [botOf, myId, memberLook],
  )

  return (
    <>
      <MessageView
        {...fromScreen}
        {...{ name, topic, dm, thread, serverName, canUndo, waitingOn }}
        {...(closed === undefined && (isMuted ? withdrawalsIn(room) : changesIn(room, canPin)))}
        channelId={props.viewId ?? place}
        messages={rows}
        loaded={room.loaded}
        done={room.done}
        latest={room.latest}
        said={room.arrived.length}
        unreadFrom={room.unreadFrom}
        focus={room.focus}
        typing={room.typing}
        onLoadOlder={room.loadOlder}
        onLoadNewer={room.loadNewer}
        onJumpToPresent={room.jumpToPresent}
        maxLength={COMPOSER_MAX_CHARS - (addressedBot ? addressedBot.length + 2 : 0)}
        sendPending={room.sending}
        sendCurrent={room.sendCurrent}
        onSend={send}
        onUpload={uploadFile}
        onMeet={meet}
        onType={room.notifyTyping}
        onResend={room.resend}
        onDiscard={room.discard}
        onStop={() => void toastFailure(room.stop(), "Couldn't stop it.")}
        onOpenMessage={(messageId, at) => void openMessage(messageId, at)}
        onForward={setForwardedId}
        onReport={about => setReported({ ...about, message: messages.find(({ id: shown }) => shown === about.id) })}
        onCopyLink={
          copyLink && !setup
            ? messageId => void copyLink({ message: messageId, ...(thread && { thread: id }) }, 'Link copied')
            : undefined
        }
        onSetupBot={dm ? undefined : () => void toastFailure(Promise.try(setUpBot, id))}
        catchUp={room.catchUp}
        onDismissCatchUp={room.dismissCatchUp}
        onCatchupSource={onCatchupSource && (source => void room.openCatchupSource(source, onCatchupSource))}
      />
      <Suspense>
        {forwardedId !== undefined && (
          <ForwardMessageDialog messageId={forwardedId} onClose={() => setForwardedId(undefined)} />
        )}
        {reported && (
          <ReportDialog
            subjectId={reported.id}
            subject={`${reported.name}'s message`}
            serverName={dm ? undefined : serverName}
            onSend={report => {
              const message = messages.find(shown => shown.id === reported.id) ?? reported.message
              const about = { room: room.name, channelId: id, messageId: reported.id, message }
              return sendMessageReport(client, reportMessage, { ...report, ...about })
            }}
            onClose={() => setReported(undefined)}
          />
        )}
      </Suspense>
    </>
  )
}

/** What people may change about the messages of a place that isn't closed. */
const changesIn = (room: ChatRoom, canPin: boolean) =>
  ({
    ...withdrawalsIn(room),
    onReact: room.react,
    onEdit: room.edit,
    ...(canPin ? { onPin: room.pin } : { pinHint: 'You need permission to manage messages to pin' }),
    onRemoveEmbeds: room.removeEmbeds,
    onRetry: room.retry,
    onDecide: room.decide,
  }) satisfies Partial<MessageViewProps>

/** What is left to somebody who is timed out: they say nothing more, and may take back what they said. */
const withdrawalsIn = (room: ChatRoom) =>
  ({
    onDelete: id => void toastFailure(room.remove(id), "Couldn't delete that."),
    onMarkUnread: room.markUnread,
    onUndo: room.undo,
  }) satisfies Partial<MessageViewProps>

/** A text for the bot that every message here is for. Commands and texts that name it stay as they are. */
export const addressed = (text: string, bot: string | undefined): string =>
  bot === undefined || text.trimStart().startsWith('/') || mentionsName(bot, text) ? text : `@${bot} ${text}`
