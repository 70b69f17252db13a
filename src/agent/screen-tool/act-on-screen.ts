import { isRecord } from '#core/json-schema.ts'
import type { ActInput, ActStep } from '../act/act-input.ts'
import type { ActResult } from '../act/run-act.ts'
import { fittingText } from './fitting-text.ts'
import type { ScreenCall } from './running-call.ts'
import { screenAgent } from './screen-agent.ts'
import { showSteps } from './show-step.ts'
import { noteBotChanges, refreshUndoNotice } from './undo-notice.ts'

/** Runs the steps while the person watches, who can take back what they changed. */
export async function actOnScreen(
  { bot }: ScreenCall,
  input: Readonly<Record<string, unknown>>,
  signal: AbortSignal,
): Promise<ActResult> {
  const shown = screenAgent.snapshot()
  const steps = Array.isArray(input.steps) ? input.steps.map(step => withFittingText(step, shown)) : []
  noteBotChanges()
  try {
    // The agent says what is wrong with steps that aren't any.
    return await screenAgent.act({ steps } as ActInput, { allow: showSteps(), signal })
  } finally {
    refreshUndoNotice(bot)
  }
}

function withFittingText(step: unknown, shown: Parameters<typeof fittingText>[0]): unknown {
  if (!isRecord(step) || step.action !== 'setValue' || typeof step.ref !== 'string') return step
  const { ref, args } = step as ActStep
  if (!Array.isArray(args) || args.length === 0) return step
  const [first, ...others] = args as readonly unknown[]
  return { ...step, args: [fittingText(shown, ref, first), ...others] }
}
