import { useState } from 'react'
import { MwStatusText } from '#design/type/heading.tsx'
import { isWorking } from '#src/conversation/bot-reply/reply-text.ts'
import type { RowMessage } from '#src/conversation/message-row/row-message.ts'

const isBusy = ({ reply }: RowMessage) => reply !== undefined && isWorking(reply)

/** Says to who can't see it that a bot has finished. */
export function ReplyNews({ messages }: { readonly messages: readonly RowMessage[] }) {
  const [last, setLast] = useState({ messages, working: workingIn(messages), news: '' })
  if (last.messages !== messages) {
    const ended = messages.findLast(message => last.working.has(message.id) && message.reply && !isBusy(message))
    const news = ended && `${ended.author.name} ${ended.reply?.status === 'error' ? "couldn't finish" : 'replied'}`
    setLast({ messages, working: workingIn(messages), news: news ?? last.news })
  }
  return <MwStatusText>{last.news}</MwStatusText>
}

const workingIn = (messages: readonly RowMessage[]): ReadonlySet<string> =>
  new Set(messages.filter(isBusy).map(({ id }) => id))
