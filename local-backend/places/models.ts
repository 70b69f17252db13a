import type { Model, ModelKeyStatus, StepModel, StepRow } from '#modules/model/data.ts'
import { projectOfPlace } from '#modules/project/place.ts'
import type { Store } from '../server/store.ts'

const model = (id: string, name: string, contextTokens: number): Model => ({
  id,
  maker: makerIn(id),
  name,
  gateway: 'vercel',
  contextTokens,
})
const makerIn = (id: string) => id.split('/', 1)[0] ?? id

/** The models on offer. None of them is ever called here. */
export const catalogue: readonly Model[] = [
  model('anthropic/claude-sonnet-5.5', 'Claude Sonnet 5.5', 1_000_000),
  model('anthropic/claude-haiku-5.5', 'Claude Haiku 5.5', 400_000),
  model('openai/gpt-5.4', 'GPT-5.4', 400_000),
  model('openai/gpt-5.4-mini', 'GPT-5.4 mini', 400_000),
  model('openai/gpt-6-luna', 'GPT-6 Luna', 400_000),
  model('openai/gpt-6.1-sol', 'GPT-6.1 Sol', 400_000),
  model('openai/gpt-4.1-mini', 'GPT-4.1 mini', 1_000_000),
  model('openai/gpt-5-nano', 'GPT-5 Nano', 400_000),
  model('xai/grok-4.7', 'Grok 4.7', 500_000),
  model('google/gemini-3.5-flash', 'Gemini 3.5 Flash', 1_000_000),
]
const DEFAULT = 'anthropic/claude-sonnet-5.5'

export const makerOf = (id: string): string => catalogue.find(known => known.id === id)?.maker ?? makerIn(id)

type Step = StepModel['step']
const STEPS: readonly Step[] = ['write', 'coordinator']

/** What places set, by `<place> <step>`. */
export const stepModels = (store: Store) => store.table<StepModel>('stepModels')
/** What is known of a place's own keys, by `<place> <provider>`. The keys are needed by nobody here. */
export const modelKeys = (store: Store) => store.table<ModelKeyStatus>('modelKeys')

export const stepsAt = (store: Store, placeId: string): StepModel[] =>
  STEPS.flatMap(step => stepModels(store).get(`${placeId} ${step}`) ?? [])

/** The narrowest place that sets a model, or the default. */
export function modelFor(store: Store, placeId: string, step: Step): StepRow {
  const places = [...new Set([placeId, projectOfPlace(placeId)])]
  const set = places.flatMap(place => stepModels(store).get(`${place} ${step}`) ?? [])[0]
  if (!set) return { step, model: DEFAULT, provider: makerOf(DEFAULT), source: 'default', setAt: null }
  const source = set.placeId === placeId ? 'here' : 'wider'
  return { step, model: set.model, effort: set.effort, provider: makerOf(set.model), source, setAt: set.placeId }
}

export const modelsFor = (store: Store, placeId: string): StepRow[] => STEPS.map(step => modelFor(store, placeId, step))
