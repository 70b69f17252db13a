import { MwStack } from '#design/layout/stacks.tsx'
import { ErrorCard } from './error-card.tsx'
import { PlanCard } from './plan-card.tsx'
import { StepList } from './step-list.tsx'
import type { Step } from './step.ts'
import { UsageNotice } from './usage-notice.tsx'
import { ReplyStatusLine, StopButton, ThinkingIndicator, UndoChangesButton } from './working-indicators.tsx'

const nothing = () => {}
const failed: Step = { status: 'error', tool: 'exec', label: 'Running npm test · failed', output: '2 of 214 failed' }
const read: Step = { status: 'done', tool: 'read', label: 'Read upload.ts' }
const passed: Step = { status: 'done', tool: 'exec', label: 'Ran npm test', output: 'a\nb\nc\n214 passed' }
const plan = [
  { text: 'Read the report', status: 'done' },
  { text: 'Renew the certificate', status: 'active' },
  { text: 'Run the checks', status: 'pending' },
] as const

export const examples = {
  'several steps, one under way': (
    <StepList
      defaultOpen
      steps={[read, failed, passed, { ...failed, tool: 'grep' }, { status: 'running', label: 'Writing notes.md' }]}
    />
  ),
  'one step': <StepList steps={[failed]} />,
  plans: (
    <MwStack gap={2}>
      <PlanCard steps={plan} />
      <PlanCard steps={plan} working={false} />
    </MwStack>
  ),
  'states of a reply': (
    <MwStack gap={2} align="start">
      <ThinkingIndicator />
      <ReplyStatusLine working>Undoing changes</ReplyStatusLine>
      <ReplyStatusLine>Mara stopped Release helper</ReplyStatusLine>
      <StopButton onStop={nothing} />
      <UndoChangesButton onUndo={nothing} />
      <UsageNotice ai sandbox onOpenPlan={nothing} />
    </MwStack>
  ),
  failures: (
    <MwStack gap={2}>
      <ErrorCard message="The connection to the model dropped." details="Request timed out" onRetry={nothing} />
      <ErrorCard
        message="Your plan has no bot AI left."
        next="It comes back on the first of the month."
        onOpenPlan={nothing}
      />
    </MwStack>
  ),
}
