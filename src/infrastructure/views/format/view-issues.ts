import { actionIssues, navigationIssues } from './action-issues.ts'
import { componentIssues } from './component-issues.ts'
import { formIssues, privateDefaultIssues } from './form-issues.ts'
import { referenceIssues } from './reference-issues.ts'
import type { ViewDefinition } from './view-definition.ts'
import type { ViewSource } from './view-sources.ts'

type ViewIssue = { readonly message: string; readonly path?: readonly (string | number)[] }

/** Whether the parts of a view fit together: what is wrong, in words for whoever composed it. */
export function viewIssues(view: ViewDefinition): readonly ViewIssue[] {
  const { components, sources, actions } = view
  const ofView = [
    ...([components, sources, actions].some(hasRepeats) ? ['Component, source and action IDs must be unique.'] : []),
    ...(components.some(({ id }) => id === 'root') ? [] : ['The view needs a root component.']),
    ...actions
      .filter(({ sourceId }) => !sources.some(({ id }) => id === sourceId))
      .map(({ sourceId }) => `Unknown source ${sourceId}.`),
    ...sources
      .filter(source => source.operation === 'action-result' && !isPlainResult(source, view))
      .map(() => 'Action results cannot have inputs, operations or form baselines.'),
    ...actions.flatMap(action => actionIssues(action, view)),
    ...navigationIssues(actions),
    ...privateDefaultIssues(view),
    ...formIssues(view),
    ...referenceIssues(components),
  ]
  return [
    ...ofView.map(message => ({ message })),
    ...components.flatMap((component, index) =>
      componentIssues(component, view).map(message => ({ message, path: ['components', index] })),
    ),
  ]
}

const hasRepeats = (items: readonly { readonly id: string }[]) => new Set(items.map(({ id }) => id)).size < items.length

const isPlainResult = ({ id, input }: ViewSource, { formSource }: ViewDefinition) =>
  Object.keys(input).length === 0 && formSource?.sourceId !== id
