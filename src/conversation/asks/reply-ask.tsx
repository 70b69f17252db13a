import { askRecords } from '#modules/ask/records.ts'
import { currentProfileId, toastFailure } from '#src/backend/backend.ts'
import { settleCommand } from '#src/backend/modules/settle-command.ts'
import { useRecords } from '#src/records/records-binding.tsx'
import type { BotReply, ReplyPartOf } from '#modules/message/bot-reply.ts'
import { AskCard } from './ask-card.tsx'

type ReplyAskProps = {
  readonly part: ReplyPartOf<'ask'>
  readonly reply: BotReply
  /** Its name. */
  readonly bot: string
}

/** What a bot asks in the middle of its reply. */
export function ReplyAsk({ part, reply, bot }: ReplyAskProps) {
  const { answer } = useRecords(askRecords).commands
  const { id, request, reason, options, status, value = '', by = 'Someone', outcome } = part
  const question = { asker: bot, request, reason, options }
  if (status === 'answered') {
    const choice = options.find(option => option.value === value)?.label ?? value
    return <AskCard {...question} state="answered" answer={{ by, value }} outcome={`${by} chose ${choice}`} />
  }
  if (status === 'withdrawn') {
    const end = `No longer needed: ${outcome ?? 'it was answered in the chat'}`
    return <AskCard {...question} state="withdrawn" outcome={end} />
  }
  return (
    <AskCard
      {...question}
      blocked={currentProfileId() === reply.for_id ? undefined : 'Only the person this is for can answer it.'}
      onAnswer={chosen => toastFailure(settleCommand(answer({ id, value: chosen }, { direct: true })))}
    />
  )
}
