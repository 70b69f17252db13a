import { LinkButton } from '#design/button/link-button.tsx'
import { Meta } from '#design/type/text.tsx'
import type { BotReply } from '#modules/message/bot-reply.ts'

/** Which allowances are used up. */
export type OverPlan = Omit<NonNullable<BotReply['crossed']>, 'payer'> & {
  /** The server pays, not this person. */
  readonly server?: boolean
}

type UsageNoticeProps = OverPlan & { readonly onOpenPlan: () => void }

/** Tells that an allowance or the credits run out. */
export function UsageNotice({ onOpenPlan, ...used }: UsageNoticeProps) {
  const notice = noticeOf(used)
  if (!notice) return null
  const [text, action] = notice
  return (
    <Meta as="p">
      {text} <LinkButton onClick={onOpenPlan}>{action}</LinkButton>
    </Meta>
  )
}

/** The text and what its link says. */
export function noticeOf({ ai, sandbox, credits, low, server }: OverPlan): readonly [string, string] | undefined {
  if (low) return ['Your credits are running low.', 'Open Plan & usage']
  if (credits) return ["You've used up your credits.", 'Open Plan & usage']
  const allowance = [ai && 'bot AI', sandbox && 'sandbox time'].filter(Boolean).join(' and ')
  if (!allowance) return undefined
  const whose = server ? "This server has used your plan's" : "You've used your plan's"
  return [`${whose} ${allowance} for this month. Bots keep working during the beta.`, 'See your plan']
}
