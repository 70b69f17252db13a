import * as stylex from '@stylexjs/stylex'
import { entrances } from '#design/motion/entrances.ts'
import { spaceTokens } from '#design/tokens/tokens.stylex.ts'
import { Meta } from '#design/type/text.tsx'
import { useModelNames } from '#src/models/use-model-names.ts'
import { ErrorCard } from '../bot-steps/error-card.tsx'
import { classifyModelError } from '../bot-steps/model-error.ts'
import { StepList } from '../bot-steps/step-list.tsx'
import { toStepRow } from '../bot-steps/to-step-row.tsx'
import { type OverPlan, UsageNotice } from '../bot-steps/usage-notice.tsx'
import { ReplyStatusLine, ThinkingIndicator, UndoChangesButton } from '../bot-steps/working-indicators.tsx'
import type { BotReply } from '#modules/message/bot-reply.ts'
import { type ReplyBlock, replyBlocks } from './reply-blocks.ts'
import { ReplyPartView } from './reply-part.tsx'
import { isWorking } from './reply-text.ts'
import { StartedThreadsList } from './started-threads-list.tsx'

export type BotReplyBodyProps = {
  readonly reply: BotReply
  readonly overPlan?: OverPlan
  /** Its name. */
  readonly bot: string
  /** The author speaks for the place: a coordinator, a thread or the one who sets bots up. */
  readonly helper?: boolean
  /** Whom an approval waits for. */
  readonly waiting?: string
  /** Sends a message as this person. */
  readonly onSay?: (text: string) => void
  /** Lets this person write what should be different. */
  readonly onChange?: () => void
  readonly onDecide?: (key: string, yes: boolean) => Promise<unknown>
  readonly onUndo?: () => unknown
  readonly onRetry?: () => unknown
}

/** What a bot answers, while it works and afterwards. */
export function BotReplyBody(props: BotReplyBodyProps) {
  const { reply, overPlan, bot, helper = false, onUndo, onRetry } = props
  const { status, parts, routing, stopped, undo } = reply
  const blocks = replyBlocks(parts)
  const works = isWorking(reply)
  return (
    <div data-bot-body="" {...stylex.props(styles.body)}>
      {works && blocks.length === 0 && (
        <div {...stylex.props(entrances.fade)}>
          <ThinkingIndicator />
        </div>
      )}
      {blocks.map(block => (
        <div key={block.key} {...stylex.props(styles.block, works && entrances.nudge)}>
          <Block {...props} block={block} isLast={block === blocks.at(-1)} />
        </div>
      ))}
      {routing && (!helper || routing.fallback) && <RoutingNote routing={routing} helper={helper} />}
      {!works && overPlan && <UsageNotice {...overPlan} onOpenPlan={openPlan} />}
      {status === 'error' && (
        <ErrorCard
          {...classifyModelError(reply.error)}
          onRetry={reply.cap ? undefined : onRetry}
          onOpenPlan={reply.cap ? openPlan : undefined}
        />
      )}
      {!works && stopped && (
        <ReplyStatusLine>
          {stopped.by} stopped {bot}
        </ReplyStatusLine>
      )}
      {!works && onUndo && <UndoChangesButton onUndo={onUndo} />}
      {undo === 'undoing' && <ReplyStatusLine working>Undoing changes</ReplyStatusLine>}
      {undo === 'done' && <ReplyStatusLine>Changes undone</ReplyStatusLine>}
    </div>
  )
}

type BlockProps = BotReplyBodyProps & { readonly block: ReplyBlock; readonly isLast: boolean }

function Block({ block, ...props }: BlockProps) {
  if (block.type === 'steps') {
    const steps = block.steps.map(({ part, index }) => ({ ...toStepRow(part), key: String(index) }))
    return <StepList steps={steps} />
  }
  if (block.type === 'threads') return <StartedThreadsList threads={block.threads} />
  return <ReplyPartView {...props} part={block.part} />
}

type RoutingNoteProps = { readonly routing: NonNullable<BotReply['routing']>; readonly helper: boolean }

/** Which model answered. */
function RoutingNote({ routing: { model, fallback, reason }, helper }: RoutingNoteProps) {
  const { name } = useModelNames()(model)
  return (
    <Meta title={reason}>
      {helper ? `Answered by ${name}, a backup model` : `${name}${fallback ? ' · backup model' : ''}`}
    </Meta>
  )
}

const openPlan = () => void window.open('quorvex://settings/plan', '_blank', 'noreferrer')

const styles = stylex.create({
  body: { display: 'flex', flexDirection: 'column', gap: spaceTokens.size2, minWidth: 0 },
  block: { display: 'flex', flexDirection: 'column', minWidth: 0 },
})
