import { closestComposed } from '#kit/core/input/page.ts'
import { valueAt } from '#kit/core/state/store.ts'
import { REDACTED } from '../components/component-state.ts'
import { errorText } from '../components/error-text.ts'
import type { ShownComponent } from '../components/shown-component.ts'
import { AgentError } from '../finding/agent-error.ts'
import { MAX_LOADING_WAITS, watchLoading } from '../finding/loading.ts'
import type { StepRun } from './step-run.ts'
import { progressOf, waitForWork, type Working } from './wait-for-pending.ts'
import { watchAlerts } from './watch-alerts.ts'

/** Clicks the button as the agent, waits for what it does, and tells how that went. */
export async function clickButton(
  run: StepRun,
  { entry, instance }: ShownComponent,
  button: HTMLElement,
  pressed: string,
): Promise<string> {
  const { page } = run
  const working = page.shown().flatMap(component => worksFor(component, button))
  const earlier = working.map(one => progressOf(one).error)
  const isLoading = watchLoading()
  const since = watchAlerts()
  page.change(() => button.click())
  await page.settle()
  await page.waitWhile(isLoading, MAX_LOADING_WAITS)
  const isStillRunning = await waitForWork(run, working, since.isBusy)
  await page.settle()
  const errors = working.map(one => progressOf(one).error)
  const own = errors.find((found, index) => found !== earlier[index] && errorText(found) !== undefined)
  const error = own ?? since.alert()
  if (error !== undefined) {
    const text = isSecretPress(entry.isSecret, button) ? REDACTED : errorText(error)
    throw new AgentError(`${pressed}, and its action failed: ${text}`)
  }
  if (isStillRunning) return `${pressed}. Its action is still running.`
  return valueAt(instance.get(), 'open') === false ? `${pressed}. ${entry.ref} is closed now.` : `${pressed}.`
}

const isSecretPress = (isSecret: boolean, button: Element): boolean =>
  isSecret || closestComposed(button, '[data-agent-secret]') !== null

/** The components that show the button, and tell of what it does. */
function worksFor({ instance, parts }: ShownComponent, button: Element): readonly Working[] {
  return parts.flatMap(({ slot, key, el }) => {
    if (el !== button) return []
    if (slot === 'root') return { instance }
    return key !== '' || slot === 'close' ? { instance, key } : []
  })
}
