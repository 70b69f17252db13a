import type { RefObject } from 'react'
import { toastFailure } from '#src/backend/failure-message.ts'
import { BotReplyBody } from '../bot-reply/bot-reply-body.tsx'
import { ForwardedMessage } from '../message-parts/forwarded-message.tsx'
import { LinkEmbed } from '../message-parts/link-embed.tsx'
import { MessageAttachments } from '../message-parts/message-attachments.tsx'
import { PollCard } from '../message-parts/poll-card.tsx'
import { closePoll, votePoll } from '../message-parts/save-poll.ts'
import { MessageText } from '../text/message-text.tsx'
import { EditedMessage } from './edited-message.tsx'
import { PlayedGif } from './message-gif.tsx'
import type { MessageRowProps } from './message-row-props.ts'
import type { RowActions } from './row-actions.ts'
import type { RowMessage } from './row-message.ts'

/** What a message holds below its author's name. */
export function MessageBody(props: MessageRowProps) {
  const { m, editing, act } = props
  if (m.reply) return <BotMessage {...props} />
  if (!editing) return <WrittenMessage {...props} />
  return (
    <>
      <EditedMessage m={m} act={act} />
      <Files m={m} />
    </>
  )
}

const Files = ({ m: { files } }: { readonly m: RowMessage }) => files && <MessageAttachments files={files} />

function BotMessage({ m, act, undoable, retryable, waiting }: MessageRowProps) {
  const { id, reply, overPlan, poll, author } = m
  const can = act.current
  if (!reply) return null
  return (
    <>
      <BotReplyBody
        reply={reply}
        overPlan={overPlan}
        bot={author.name}
        helper={author.spoken !== undefined}
        waiting={waiting}
        onSay={can.say && (text => act.current.say?.(text))}
        onChange={() => act.current.composer.current?.focus()}
        onDecide={can.onDecide && ((key, yes) => orToast(act.current.onDecide?.(id, key, yes)))}
        onUndo={undoable && can.onUndo ? () => orToast(act.current.onUndo?.(id)) : undefined}
        onRetry={retryable && can.onRetry ? () => orToast(act.current.onRetry?.(id)) : undefined}
      />
      {poll && <PollCard poll={poll} onVote={can.isClosed ? undefined : answer => votePoll(id, answer)} />}
      <Files m={m} />
    </>
  )
}

function WrittenMessage({ m, act, embedsArrived }: MessageRowProps) {
  const { id, text, edited, gif, poll, forwarded, embeds = [], mine, outgoing } = m
  const isFixed = outgoing !== undefined || act.current.isClosed
  return (
    <>
      {text && <MessageText text={text} edited={edited} />}
      {gif && <PlayedGif gif={gif} />}
      {poll && (
        <PollCard
          poll={poll}
          onVote={isFixed ? undefined : answer => votePoll(id, answer)}
          onClose={mine && !isFixed ? () => closePoll(id) : undefined}
        />
      )}
      {forwarded && (
        <ForwardedMessage forwarded={forwarded}>
          {forwarded.text && <MessageText text={forwarded.text} />}
          {forwarded.gif && <PlayedGif gif={forwarded.gif} />}
        </ForwardedMessage>
      )}
      <Files m={m} />
      {embeds.map(embed => (
        <LinkEmbed
          key={embed.url}
          embed={embed}
          arrived={embedsArrived}
          onRemove={mine ? removeEmbeds(id, act) : undefined}
        />
      ))}
    </>
  )
}

const removeEmbeds = (id: string, act: RefObject<RowActions>) =>
  act.current.onRemoveEmbeds && (() => void orToast(act.current.onRemoveEmbeds?.(id)))

/** Says why it failed; what is shown stays as it was. */
const orToast = (done: void | Promise<void>) => toastFailure(Promise.resolve(done))
