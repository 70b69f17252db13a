import { actionOf, boundPath, eventNameOf } from './component-bindings.ts'
import type { ViewAction } from './view-actions.ts'
import { isGraphEvent, type ViewComponent } from './view-components.ts'
import type { ViewDefinition } from './view-definition.ts'
import type { ViewSource } from './view-sources.ts'

export const IMAGE_LOOKUP = 'cloudflare.images.image.read'
export const TURN_LOOKUP = 'cloudflare.turn.lookup'
export const TURN_SECRET = '/form/turnSecret'

/** Whether an action has the source, and the controls around it, on which its run relies. */
export function actionIssues(action: ViewAction, view: ViewDefinition): readonly string[] {
  const source = view.sources.find(({ id }) => id === action.sourceId)
  const messages = [
    source?.operation === 'action-result' && 'Action results cannot execute or load operations.',
    action.download &&
      !isImageDownload(action, source, view) &&
      'Image downloads need an on-demand image lookup with a separate lookup field and read-only imageId/fingerprint baseline.',
    ...(action.client ? turnProblems(action, source, view) : []),
    action.resultSourceId !== undefined &&
      !hasResultSource(action, source, view) &&
      'An action result needs a registered operation and a result source on the same resource.',
  ]
  return messages.filter(message => typeof message === 'string')
}

export const navigationIssues = (actions: readonly ViewAction[]): readonly string[] =>
  actions.filter(({ id }) => isGraphEvent(id)).map(() => 'Graph navigation events cannot execute resource operations.')

const isImageDownload = (action: ViewAction, source: ViewSource | undefined, view: ViewDefinition) =>
  isLookup(source, IMAGE_LOOKUP, view) &&
  view.formSource?.lookup !== undefined &&
  isBaseline(view, 'imageId', '/imageId') &&
  isBaseline(view, 'expectedFingerprint', '/fingerprint') &&
  action.resultSourceId === undefined

function turnProblems(action: ViewAction, source: ViewSource | undefined, view: ViewDefinition) {
  const { components, formSource } = view
  const isKeyLookup =
    isLookup(source, TURN_LOOKUP, view) &&
    formSource?.lookup?.path === '/keyId' &&
    isBaseline(view, 'keyId', '/keyId') &&
    isBaseline(view, 'expectedFingerprint', '/fingerprint') &&
    action.resultSourceId === undefined
  const sends = (component: ViewComponent) => eventNameOf(actionOf(component)) === action.id
  return [
    !isKeyLookup && 'Private TURN actions need an on-demand exact key lookup and read-only keyId/fingerprint baseline.',
    action.client === 'turn-assign' &&
      !hasBlankSecret(view) &&
      'TURN assignment needs one blank secret, sensitive Input at /form/turnSecret, outside live form mappings.',
    components.some(component => component.component !== 'Button' && sends(component)) &&
      'Private TURN actions use an explicit Button.',
    components.some(({ action: sent, rowAction }) => namesSecret([sent, rowAction])) &&
      'TURN secrets cannot appear in action event context.',
    components.some(showsSecret) && 'Private TURN input cannot be displayed or bound outside its secret control.',
  ]
}

const hasBlankSecret = ({ components, form, formSource }: ViewDefinition) =>
  components.filter(component => isSecretInput(component) && boundPath(component.value) === TURN_SECRET).length === 1 &&
  form?.turnSecret === '' &&
  !Object.hasOwn(formSource?.fields ?? {}, 'turnSecret')

const isSecretInput = ({ component, secret, sensitive }: ViewComponent) =>
  component === 'Input' && secret === true && sensitive === true

function showsSecret(component: ViewComponent): boolean {
  const { value: _, ...others } = component
  return namesSecret(isSecretInput(component) ? others : component)
}

const namesSecret = (value: unknown) => JSON.stringify(value).includes(TURN_SECRET)

const isLookup = (source: ViewSource | undefined, capability: string, { formSource }: ViewDefinition) =>
  source?.capability?.id === capability && source.load === 'on-demand' && formSource?.sourceId === source.id

function isBaseline({ formSource }: ViewDefinition, field: string, path: string): boolean {
  const mapped = formSource?.fields[field]
  return mapped?.path === path && mapped.readOnly === true
}

function hasResultSource(action: ViewAction, source: ViewSource | undefined, { sources }: ViewDefinition): boolean {
  const result = sources.find(({ id }) => id === action.resultSourceId)
  return result?.operation === 'action-result' && result.nodeId === source?.nodeId && action.capability !== undefined
}
