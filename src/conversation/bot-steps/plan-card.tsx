import * as stylex from '@stylexjs/stylex'
import { MwMessagePanel } from '#design/steps/line-parts.tsx'
import { MwMessagePlanTitle, MwMessageStep, MwMessageStepList, MwMessageStepProgress } from '#design/steps/plan.tsx'
import { dimensionTokens, spaceTokens } from '#design/tokens/tokens.stylex.ts'
import type { PlanStep } from '#modules/message/bot-reply.ts'

type PlanCardProps = {
  readonly steps: readonly PlanStep[]
  /** The bot still follows it. */
  readonly working?: boolean
}

/** What a bot is going to do, and how far it has come. */
export function PlanCard({ steps, working = true }: PlanCardProps) {
  const done = steps.filter(({ status }) => status === 'done').length
  return (
    <MwMessagePanel {...stylex.props(styles.card)}>
      <MwMessagePlanTitle>
        Plan · {done} of {steps.length} done
      </MwMessagePlanTitle>
      <MwMessageStepProgress done={done} total={steps.length} />
      <MwMessageStepList>
        {steps.map(({ text, status }, index) => (
          <MwMessageStep key={index} state={status === 'active' && !working ? 'pending' : status}>
            {text}
          </MwMessageStep>
        ))}
      </MwMessageStepList>
    </MwMessagePanel>
  )
}

const styles = stylex.create({
  card: { gap: spaceTokens.size2, maxWidth: `min(100%, ${dimensionTokens.widthContentNarrow})` },
})
