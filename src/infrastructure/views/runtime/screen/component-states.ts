import type { ComponentState } from '#src/agent/surfaces/surface-host.ts'
import type { ComponentIssue } from '../../format/data-issues.ts'
import type { ComponentReadingState } from '../readings/component-reading-states.ts'

/** How each component's data are, as the surface shows it. What is bound to nothing says so instead. */
export function shownStates(
  states: Readonly<Record<string, ComponentReadingState>>,
  issues: readonly ComponentIssue[],
  isPreview: boolean,
): Readonly<Record<string, ComponentState>> {
  const shown = Object.entries(states).map(([id, { label, ...state }]): [string, ComponentState] => [
    id,
    isPreview
      ? { label, loading: false, hasData: false, idle: 'Save this view to load its readings.' }
      : { label, ...state },
  ])
  const broken = issues.map(({ componentId, message }): [string, ComponentState] => {
    const error = `${message} Rebuild the workspace to repair this view.`
    return [componentId, { ...states[componentId], loading: false, hasData: false, retryable: false, error }]
  })
  return Object.fromEntries([...shown, ...broken])
}
