import * as stylex from '@stylexjs/stylex'
import { use, useLayoutEffect, useMemo, useRef, useState } from 'react'
import { tell } from '#kit/collections/announcer.ts'
import { defaultToaster } from '#kit/overlays/toast/toaster.ts'
import { COMPOSER_MAX_CHARS, toastFailure } from '#src/backend/backend.ts'
import { isBareThinking } from '#src/conversation/bot-reply/reply-text.ts'
import { useIsTimedOut } from '#src/conversation/composer/timeout.ts'
import { ComposerDock } from '#src/conversation/composer/composer-dock.tsx'
import { SwipeReplyRoot } from '#src/conversation/composer/swipe-reply-row.tsx'
import { isEditable } from '#src/conversation/message-row/message-menu-items.ts'
import type { RowActions } from '#src/conversation/message-row/row-actions.ts'
import type { RowMessage } from '#src/conversation/message-row/row-message.ts'
import { saidIn } from '#src/conversation/news/row-news.ts'
import { firstWords } from '#src/lib/markdown/plain-text.ts'
import { ConfirmDialog } from '#src/forms/confirm-dialog.tsx'
import { arriveAt, writesBelow, writesTo } from '#src/host/arrival.ts'
import { editPlace } from '#src/host/drafts/drafts.ts'
import { showLostDrafts } from '#src/host/drafts/lost-drafts.ts'
import type { AvatarMember } from '#src/people/avatars/avatar-member.ts'
import { type ChatNativePerson, shownName } from '#src/people/looks/chat-person.ts'
import { memberLook, MembersContext } from '#src/people/looks/member-look.ts'
import { arriveAtMessage } from './arrive-at-message.ts'
import { capabilityKey } from './capability-key.ts'
import { ChannelComposer } from '../composer/channel-composer.tsx'
import { FileDropArea } from '#src/conversation/composer/file-drop-area.tsx'
import { focusList } from './focus-list.ts'
import type { MessageViewProps } from './message-view-props.ts'
import { Timeline } from './timeline.tsx'
import { useArrivedRows } from './use-arrived-rows.ts'
import { useFlash } from './use-flash.ts'
import { useMessageTarget } from './use-message-target.ts'
import { useRowActions } from './use-row-actions.ts'
import type { ComposerHandle, Mentionable } from './view-composer.ts'
import { ViewContexts } from './view-contexts.tsx'
import { ViewHeader } from './view-header.tsx'
import { ViewIntro } from './view-intro.tsx'

/** A conversation: its header, its messages, and the composer at its foot. */
export function MessageView(props: MessageViewProps) {
  const { channelId, name, dm = false, thread = false, messages, profile, mentionables = NOBODY } = props
  const { loaded = true, done = true, latest = true, unreadFrom, typing, closed, onUpload, onDelete } = props
  const composer = useRef<ComposerHandle>(null)
  const list = useRef<HTMLDivElement>(null)
  /** The next bot is a step of the server's set-up. */
  const isWelcomeBot = useRef(false)
  const [toEnd, setToEnd] = useState(0)
  const [deleting, setDeleting] = useState<RowMessage>()
  const shown = { messages, loaded, done, latest }
  const isMuted = useIsTimedOut()
  const [activeReply, setReply] = useMessageTarget(shown)
  const [edited, setEdited] = useMessageTarget(shown, ({ id }) => {
    if (channelId !== undefined) showLostDrafts('The message you were editing was deleted', [editPlace(channelId, id)])
  })
  const [flash, startFlash] = useFlash()
  const { arrivals, onMentionSeen } = useArrivedRows(channelId, messages, loaded, unreadFrom)

  const [place, setPlace] = useState(channelId)
  if (place !== channelId) {
    setPlace(channelId)
    setReply(undefined)
    setEdited(undefined)
  }

  const jump = (id: string, at?: number) => {
    const target = messages.find(message => message.id === id)
    if (target) {
      startFlash(id)
      arriveAtMessage(id, `${target.author.name}: ${saidIn(target)}`)
    } else if (at !== undefined && props.onOpenMessage) props.onOpenMessage(id, at)
    else defaultToaster('That message is further up. Scroll up to load it.')
  }
  const reply = (message: RowMessage) => {
    setEdited(undefined)
    setReply(message)
    tell(`Replying to ${message.author.name}`)
    composer.current?.focus()
  }
  const edit = (message: RowMessage | undefined) => {
    setEdited(message)
    if (message && channelId !== undefined) arriveAt(editPlace(channelId, message.id))
  }
  const remove = (id: string) => {
    onDelete?.(id)
    composer.current?.focus() // in the message it would be lost
  }
  const actions: RowActions = {
    ...props,
    ...messageActions(props),
    isClosed: closed !== undefined || isMuted,
    composer,
    jump,
    reply,
    setEditing(next) {
      const messageOf = (id?: string) => messages.find(message => message.id === id)
      if (typeof next === 'string') edit(messageOf(next))
      else setEdited(current => (next(current?.id) === current?.id ? current : messageOf(next(current?.id))))
    },
    say: text => composer.current?.say(text),
    askDelete: (message, withoutAsking) => (withoutAsking ? remove(message.id) : setDeleting(message)),
  }
  const can = capabilityKey(props)
  const act = useRowActions(actions, can, channelId)
  useFocusRequest(props.focus, messages, jump)

  const members = use(MembersContext)
  const typers = useMemo(
    () => typersOf(typing, members, mentionables, messages),
    [typing, members, mentionables, messages],
  )
  const editLast = () => {
    const last = messages.findLast(
      message => message.outgoing === 'sending' || (!message.outgoing && isEditable(message)),
    )
    if (!last || last.outgoing) return false // an older one isn't meant
    edit(last)
    return true
  }
  const showPresent = () => {
    focusList(list.current)
    setToEnd(toEnd + 1)
    props.onJumpToPresent?.()
  }
  const mark = dm === 'group' ? '' : dm ? '@' : '#'
  return (
    <ViewContexts {...{ channelId, name, mentionables, profile }}>
      <FileDropArea
        title={`Drop to upload to ${mark + name}`}
        description="Up to 25 MB per file"
        onFiles={onUpload && (files => composer.current?.attach(files))}
        {...writesBelow(channelId)}
      >
        <ViewHeader {...props} />
        <SwipeReplyRoot
          onReply={id => {
            const answered = messages.find(message => message.id === id)
            if (answered) reply(answered)
          }}
          {...stylex.props(styles.body)}
        >
          <Timeline
            {...{ act, can, arrivals, flash, onMentionSeen, toEnd }}
            view={props}
            editing={edited?.id}
            intro={
              props.intro ?? (
                <ViewIntro view={props} composer={composer} onBeginBot={() => (isWelcomeBot.current = true)} />
              )
            }
            replyingTo={activeReply?.id}
            listRef={list}
          />
          {closed === undefined ? (
            <ChannelComposer
              {...props}
              {...{ channelId, mark, thread, mentionables, typers, activeReply }}
              ref={composer}
              maxLength={props.maxLength ?? COMPOSER_MAX_CHARS}
              sendPending={props.sendPending ?? false}
              sendCurrent={props.sendCurrent ?? always}
              catchUpReading={props.catchUp?.text === null}
              onBotStarted={() => {
                if (isWelcomeBot.current) props.onWelcomeStep?.('bot')
                isWelcomeBot.current = false
              }}
              onCancelReply={() => setReply(undefined)}
              onEditLast={editLast}
              onSent={() => setToEnd(count => count + 1)}
              onJumpToPresent={props.onJumpToPresent && showPresent}
            />
          ) : (
            <ComposerDock {...writesTo(channelId)}>{closed}</ComposerDock>
          )}
        </SwipeReplyRoot>
        {deleting && (
          <ConfirmDialog
            title="Delete message?"
            description={`${quoted(deleting)}It's deleted for everyone, with its files. Hold Shift when you click delete to skip this.`}
            action="Delete"
            onConfirm={() => remove(deleting.id)}
            onClose={() => setDeleting(undefined)}
          />
        )}
      </FileDropArea>
    </ViewContexts>
  )
}

const MAX_QUOTED_CHARS = 120

function quoted({ text, files = [] }: RowMessage): string {
  const words = firstWords(text, MAX_QUOTED_CHARS) || files.map(({ name }) => name).join(', ')
  return words && `“${words}” `
}

/** What tells how it went. */
const messageActions = ({ onReact, onPin }: MessageViewProps): Pick<RowActions, 'react' | 'pin'> => ({
  react(id, emoji) {
    if (onReact) void toastFailure(onReact(id, emoji), "Couldn't add your reaction.")
  },
  pin({ id, pinned = false }) {
    const word = pinned ? 'unpin' : 'pin'
    const done = onPin?.(id, !pinned).then(() => defaultToaster(pinned ? 'Unpinned' : 'Pinned'))
    if (done) void toastFailure(done, `Couldn't ${word} that.`)
  },
})

/** Goes to the message that the room asks for, once for each request and when the message is there. */
function useFocusRequest(
  focus: MessageViewProps['focus'],
  messages: readonly RowMessage[],
  jump: (id: string) => void,
): void {
  const handled = useRef<string>(undefined)
  // Before the page is painted: another part of the history would show for a moment.
  useLayoutEffect(() => {
    const request = focus && `${focus.id} ${focus.n}`
    if (focus && handled.current !== request) {
      if (!messages.some(({ id }) => id === focus.id)) return
      jump(focus.id)
    }
    handled.current = request
  })
}

/** Who writes now: people, and bots that have just begun. */
function typersOf(
  typing: readonly string[] = [],
  members: readonly ChatNativePerson[],
  mentionables: readonly Mentionable[],
  messages: readonly RowMessage[],
): readonly AvatarMember[] {
  // People are told of by the name that they show, and mentioned by another.
  const people = typing.map(name => {
    const person = members.find(member => shownName(member) === name)
    if (person) return memberLook(person)
    return mentionables.find(member => member.name === name) ?? memberLook({ id: name, name })
  })
  const bots = messages.filter(isBareThinking).map(({ author }) => author)
  return [...people, ...bots].filter(({ name }, index, all) => all.findIndex(other => other.name === name) === index)
}

const NOBODY: readonly Mentionable[] = []
const always = () => true

const styles = stylex.create({
  body: { display: 'flex', flexDirection: 'column', flexGrow: 1, minHeight: 0, position: 'relative' },
})
