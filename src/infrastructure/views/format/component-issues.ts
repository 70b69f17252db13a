import { isRecord } from '#core/json-schema.ts'
import { actionOf, allPathsIn, boundField, boundPath, eventNameOf, valueProperty } from './component-bindings.ts'
import { graphComponentSchema, type ViewComponent } from './view-components.ts'
import type { ViewDefinition } from './view-definition.ts'
import { hasUnsafeSegment, UNSAFE_KEYS } from './view-fields.ts'

const DEEPEST = 16

/** What is wrong with the bindings and the event of one component. */
export const componentIssues = (component: ViewComponent, view: ViewDefinition): readonly string[] => [
  ...bindingProblems(component, component.component === 'Table', view),
  ...[tableProblem(component), fieldProblem(component, view), eventProblem(component, view), graphProblem(component)]
    .flat()
    .filter(message => message !== undefined),
]

/** Goes through all that a component holds. Only the buttons of a table's rows may read fields of their row. */
function bindingProblems(component: ViewComponent, hasRows: boolean, view: ViewDefinition): readonly string[] {
  const problems: string[] = []
  const walk = (value: unknown, level: number, inRow: boolean) => {
    if (level > DEEPEST) {
      problems.push('The view contains too much nesting.')
      return
    }
    if (typeof value !== 'object' || value === null) return
    for (const [key, inside] of Object.entries(value)) {
      if (UNSAFE_KEYS.has(key)) problems.push('Unsafe object key.')
      if (key === '@path') {
        const problem = pathProblem(inside, inRow, view)
        if (problem) problems.push(problem)
      } else {
        walk(inside, level + 1, inRow || (hasRows && level === 0 && key === 'rowAction'))
      }
    }
  }
  walk(component, 0, false)
  return problems
}

const ABSOLUTE = /^\/(sources|form)\/([a-zA-Z][a-zA-Z0-9_]*)(\/[a-zA-Z0-9_.~-]+)*$/
const RELATIVE = /^[a-zA-Z0-9_][a-zA-Z0-9_.~-]*(\/[a-zA-Z0-9_.~-]+)*$/

function pathProblem(path: unknown, inRow: boolean, { sources }: ViewDefinition): string | undefined {
  const text = typeof path === 'string' && !/~(?![01])/.test(path) && !hasUnsafeSegment(path) ? path : ''
  const [, root, id] = ABSOLUTE.exec(text) ?? []
  if (root === undefined && !(inRow && RELATIVE.test(text))) {
    return 'Use a valid source or form binding, or a relative field inside a table row action.'
  }
  const isLost = root === 'sources' && !sources.some(source => source.id === id)
  return isLost ? 'A data binding names an unknown source.' : undefined
}

function tableProblem({ component, columns, rows }: ViewComponent): string | undefined {
  const headers = component === 'Table' ? boundPath(columns) : undefined
  if (headers === undefined) return undefined
  const [, table] = /^(\/sources\/[^/]+\/table)\/headers$/.exec(headers) ?? []
  return table !== undefined && boundPath(rows) === `${table}/rows`
    ? undefined
    : 'Bind table headers and rows to the same source table.'
}

function fieldProblem(component: ViewComponent, { formSource }: ViewDefinition): string | undefined {
  const property = valueProperty(component)
  if (property === undefined) return undefined
  const value = component[property]
  if (component.component === 'Choice' && boundPath(value) === undefined) return undefined
  const field = boundField(value)
  if (field === undefined) return 'Inputs must bind to form values, not live readings.'
  return formSource?.fields[field]?.readOnly ? 'Read-only form fields cannot be edited.' : undefined
}

function eventProblem(component: ViewComponent, { actions, formSource }: ViewDefinition): readonly string[] {
  const sends =
    component.component === 'Button' ||
    component.component === 'Choice' ||
    (component.component === 'Table' && isRecord(component.rowAction))
  if (!sends) return []
  const action = actionOf(component)
  const name = eventNameOf(action)
  const named = actions.find(({ id }) => id === name)
  if (!named) return ['UI actions must refer to a registered view action.']
  const isEditing = formSource && (named.action !== undefined || named.capability !== undefined)
  return isEditing && allPathsIn(action).some(path => !path.startsWith('/form/'))
    ? ['Editing actions must use the form baseline, not a refreshed source.']
    : []
}

const graphProblem = (component: ViewComponent): string | undefined =>
  component.component !== 'Graph' || graphComponentSchema.safeParse(component).success
    ? undefined
    : 'Use a bounded project graph selector with graph_select and graph_open events; graph data comes from the project host.'
