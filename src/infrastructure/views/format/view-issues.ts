import { actionIssues, navigationIssues } from './action-issues.ts'
import { componentIssues } from './component-issues.ts'
import { formIssues, privateDefaultIssues } from './form-issues.ts'
import { referenceIssues } from './reference-issues.ts'
import type { ViewDefinition } from './view-definition.ts'
import type { ViewSource } from './view-sources.ts'

/** What is wrong with a view, in words for whoever composed it. */
export type ViewIssue = { readonly message: string; readonly path?: readonly (string | number)[] }

const hasRepeats = (items: readonly { readonly id: string }[]) => new Set(items.map(({ id }) => id)).size < items.length

/** Whether the parts of a view fit together. */
export function viewIssues(view: ViewDefinition): readonly ViewIssue[] {
  const { components, sources, actions } = view
  return [
    ...([components, sources, actions].some(hasRepeats)
      ? [{ message: 'Component, source and action IDs must be unique.' }]
      : []),
    ...(components.some(({ id }) => id === 'root') ? [] : [{ message: 'The view needs a root component.' }]),
    ...actions
      .filter(({ sourceId }) => !sources.some(({ id }) => id === sourceId))
      .map(({ sourceId }) => ({ message: `Unknown source ${sourceId}.` })),
    ...sources
      .filter(source => source.operation === 'action-result' && !isPlainResult(source, view))
      .map(() => ({ message: 'Action results cannot have inputs, operations or form baselines.' })),
    ...actions.flatMap(action => actionIssues(action, view)),
    ...privateDefaultIssues(view),
    ...formIssues(view),
    ...referenceIssues(components),
    ...components.flatMap((component, index) =>
      componentIssues(component, view).map(message => ({ message, path: ['components', index] })),
    ),
    ...navigationIssues(actions),
  ]
}

const isPlainResult = ({ id, input }: ViewSource, { formSource }: ViewDefinition) =>
  Object.keys(input).length === 0 && formSource?.sourceId !== id
