import type { ButtonRootProps } from '#kit/controls/button/button-root.tsx'
import { isAwaited } from '#kit/core/state/run-action.ts'
import { readDurationVar } from '../tokens/read-duration-var.ts'
import { motionTokens } from '../tokens/tokens.stylex.ts'

type Press = NonNullable<ButtonRootProps['onClick']>

/** A spinner that has appeared stays long enough to be read as one: the action ends no sooner than that. */
export const withPendingMinimum =
  (onClick: Press): Press =>
  (event, details) => {
    const button = event.currentTarget
    const result = onClick(event, details)
    return isAwaited(result) && button.querySelector('[data-show="pending"]') ? heldBack(result, button) : result
  }

async function heldBack(result: PromiseLike<unknown>, button: Element): Promise<unknown> {
  const start = performance.now()
  try {
    return await result
  } finally {
    const delay = readDurationVar(button, motionTokens.durationWaitDelay)
    const minimum = readDurationVar(button, motionTokens.durationWaitMinimum)
    const elapsed = performance.now() - start
    if (elapsed > delay) await new Promise(resolve => setTimeout(resolve, delay + minimum - elapsed))
  }
}
