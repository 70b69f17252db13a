import { MessageText } from '../text/message-text.tsx'
import type { BotReply, OverPlan } from './bot-reply.ts'
import { replyText } from './reply-text.ts'

export type BotReplyBodyProps = {
  readonly reply: BotReply
  readonly overPlan?: OverPlan
  readonly bot: string
  readonly helper?: boolean
  readonly waiting?: string
  readonly onSay?: (text: string) => void
  readonly onChange?: () => void
  readonly onDecide?: (key: string, yes: boolean) => Promise<unknown>
  readonly onUndo?: () => Promise<unknown>
  readonly onRetry?: () => Promise<unknown>
}

export const BotReplyBody = ({ reply }: BotReplyBodyProps) => <MessageText text={replyText(reply)} />
