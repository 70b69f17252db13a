import type { ComponentState } from '#src/agent/surfaces/surface-host.ts'
import { parsePointer } from '#src/agent/surfaces/data-pointer.ts'
import { allPathsIn } from '../../format/component-bindings.ts'
import type { ViewComponent } from '../../format/view-components.ts'
import type { ViewDefinition } from '../../format/view-definition.ts'
import type { ReadingState } from '../reading.ts'
import type { Readings } from './refresh-state.ts'

export type ComponentReadingState = ComponentState & { readonly sourceIds: readonly string[]; readonly label: string }

type Binding = { readonly sourceId: string; readonly pointer: string }

/** They hold other components, or what a person enters. */
const WITHOUT_STATE: ReadonlySet<string> = new Set([
  'Stack',
  'Row',
  'Card',
  'Button',
  'Input',
  'NumberInput',
  'Checkbox',
  'Choice',
  'Separator',
])

/** How far each component's data are, by its id. */
export function componentReadingStates(
  view: ViewDefinition,
  readings: Readings,
): Readonly<Record<string, ComponentReadingState>> {
  const states = view.components.flatMap(component => {
    const bindings = WITHOUT_STATE.has(component.component) ? [] : bindingsOf(component, view)
    return bindings.length > 0 ? [[component.id, stateOf(bindings, view, readings)] as const] : []
  })
  return Object.fromEntries(states)
}

const bindingsOf = (component: ViewComponent, { sources }: ViewDefinition): readonly Binding[] =>
  allPathsIn(component).flatMap(path => {
    const [, sourceId, pointer = ''] = /^\/sources\/([^/]+)(\/.*)?$/.exec(path) ?? []
    return sourceId !== undefined && sources.some(({ id }) => id === sourceId) ? [{ sourceId, pointer }] : []
  })

function stateOf(bindings: readonly Binding[], view: ViewDefinition, readings: Readings): ComponentReadingState {
  const sourceIds = [...new Set(bindings.map(({ sourceId }) => sourceId))]
  const sources = view.sources.filter(({ id }) => sourceIds.includes(id))
  const missing = sources.filter(({ id }) => !readings[id])
  const results = missing.filter(({ operation }) => operation === 'action-result')
  const onDemand = missing.filter(({ load }) => load === 'on-demand')
  const failures = bindings.flatMap(binding => bindingFailure(binding, readings[binding.sourceId]) ?? [])
  const errors = sourceIds.flatMap(id => sourceError(readings[id]) ?? [])
  const error = [...new Set([...errors, ...failures])].join(' ')
  const idle = idleText(results.length > 0, onDemand.length > 0)
  return {
    sourceIds,
    label: sourceIds.map(id => sources.find(source => source.id === id)?.label ?? id).join(', '),
    loading:
      sourceIds.some(id => readings[id]?.loading) ||
      missing.some(source => !results.includes(source) && !onDemand.includes(source)),
    hasData: failures.length === 0 && sourceIds.every(id => readings[id]?.value),
    ...(idle && { idle }),
    ...(error && { error }),
    ...(failures.length > 0 && { retryable: false }),
  }
}

function idleText(needsAction: boolean, needsChoice: boolean): string | undefined {
  if (needsAction) return 'Run the reviewed action to see its results.'
  return needsChoice ? 'Choose an item or run a query to load this view.' : undefined
}

const sourceError = (state: ReadingState | undefined) =>
  state?.errorKind === 'projection' ? undefined : (state?.reason ?? state?.error)

/** Why a binding reads nothing of what its source gave. */
function bindingFailure({ pointer }: Binding, state: ReadingState | undefined): string | undefined {
  if (!state?.value) return undefined
  const [first, second = ''] = parsePointer(pointer)
  const { presenceErrors, projectionErrors } = state.value
  const problems = first === 'presence' ? presenceErrors : first === 'projections' ? projectionErrors : undefined
  const path = JSON.stringify(pointer)
  const problem = problems && Object.hasOwn(problems, second) ? problems[second] : undefined
  if (problem !== undefined) {
    return `Couldn’t load ${path}: ${problem} Rebuild the workspace to update this view.`
  }
  const bound = first === 'input' ? { input: state.input } : state.value
  return hasPath(bound, parsePointer(pointer))
    ? undefined
    : `This reading is missing ${path}. Rebuild the workspace to update this view.`
}

function hasPath(value: unknown, [key, ...rest]: readonly string[]): boolean {
  if (key === undefined) return value !== undefined
  if (typeof value !== 'object' || value === null || !Object.hasOwn(value, key)) return false
  return hasPath((value as Readonly<Record<string, unknown>>)[key], rest)
}
