import type { z } from '#core/zod.ts'
import type { RoutingPolicy } from '#modules/bot/data.ts'
import { cutText } from '#src/lib/cut-text.ts'
import type { ShownModel } from '../shown-model.ts'
import { routingPreset } from './routing-presets.ts'

/** How a bot picks a model for each request, as people set it. */
export type RoutingChoice = {
  readonly preset: 'balanced' | 'faster' | 'cost' | 'custom'
  /** The models it may pick from. */
  readonly candidates: readonly string[]
  /** What runs when it can't decide; empty when none is chosen. */
  readonly fallback: string
  /** What it goes by. */
  readonly prompt: string
  /** What a model is for, in a word or two. */
  readonly uses: Readonly<Record<string, string>>
}
export type RoutingPreset = RoutingChoice['preset']
export type NamedModel = Pick<ShownModel, 'id' | 'name'>

/** As a bot's record has it. */
type StoredRouting = z.output<typeof RoutingPolicy>

export const MAX_INSTRUCTIONS = 2000
const MAX_STORED_MODELS = 20

export const routingOptions = [
  {
    preset: 'balanced',
    label: 'Balanced',
    description: 'Everyday work first; deeper reasoning when the task needs it.',
  },
  { preset: 'faster', label: 'Faster', description: 'Prioritize a quick response for writing and code.' },
  { preset: 'cost', label: 'Lower cost', description: 'Start small; use a stronger budget model for harder work.' },
  { preset: 'custom', label: 'Custom', description: 'Your own instructions for choosing a model.' },
] as const satisfies readonly {
  readonly preset: RoutingPreset
  readonly label: string
  readonly description: string
}[]

/** Names a routing where otherwise the id of a model stands. */
export const routingOptionId = (preset: RoutingPreset): string =>
  preset === 'custom' ? 'custom-router' : `router/${preset}`

export const routingOptionPreset = (id: string | null): RoutingPreset | undefined =>
  routingOptions.find(({ preset }) => routingOptionId(preset) === id)?.preset

/** What keeps a choice from being saved. */
export function routingProblems(
  { candidates, fallback, prompt }: RoutingChoice,
  models: readonly Pick<NamedModel, 'id'>[],
): string[] {
  const available = new Set(models.map(({ id }) => id))
  const problems = [
    [candidates.length === 0, 'Select at least one model for your bots.'],
    [new Set(candidates).size < candidates.length, 'Select each model once.'],
    [!candidates.every(id => available.has(id)), 'Remove unavailable models before saving.'],
    [
      !prompt.trim() || prompt.length > MAX_INSTRUCTIONS,
      `Write routing instructions of at most ${MAX_INSTRUCTIONS.toLocaleString('en')} characters.`,
    ],
    [!candidates.includes(fallback), 'Choose a fallback from the selected models.'],
  ] as const
  return problems.filter(([applies]) => applies).map(([, text]) => text)
}

/** A fallback that is among the candidates. */
export const fittingFallback = (fallback: string, candidates: readonly string[]): string =>
  candidates.includes(fallback) ? fallback : (candidates[0] ?? '')

export function fitRoutingToModels(choice: RoutingChoice, available: readonly string[]): RoutingChoice {
  const candidates =
    choice.preset === 'custom' ? choice.candidates.filter(id => available.includes(id)) : [...available]
  return { ...choice, candidates, fallback: fittingFallback(choice.fallback, candidates) }
}

const shownPresets = { balanced: 'balanced', fast: 'faster', quality: 'cost', custom: 'custom' } as const
const storedPresets = { balanced: 'balanced', faster: 'fast', cost: 'quality', custom: 'custom' } as const

export function routingFromWire(
  stored: StoredRouting | undefined,
  models: readonly NamedModel[],
): RoutingChoice | undefined {
  if (!stored) return undefined
  const preset = shownPresets[stored.preset]
  const built = routingPreset(preset === 'custom' ? 'balanced' : preset, models)
  const candidates = stored.models?.length ? stored.models : built.candidates
  return {
    preset,
    candidates,
    fallback: fittingFallback(stored.fallback ?? '', candidates) || built.fallback,
    prompt: stored.instructions ?? built.prompt,
    uses: built.uses,
  }
}

export function routingWireForm(choice: RoutingChoice): StoredRouting {
  const instructions = cutText(choice.prompt.trim(), MAX_INSTRUCTIONS)
  const fallback = choice.fallback.trim()
  const models = storedModels(choice)
  return {
    preset: storedPresets[choice.preset],
    ...(instructions && { instructions }),
    ...(fallback && { fallback }),
    ...(models.length > 0 && { models }),
  }
}

/** As many as can be stored. The last go first, but never those that the instructions count on. */
function storedModels({ candidates, fallback, uses }: RoutingChoice): string[] {
  const models = candidates.filter(id => id.trim())
  const isNeeded = (id: string) => id === fallback || Object.hasOwn(uses, id)
  while (models.length > MAX_STORED_MODELS) {
    const last = models.findLastIndex(id => !isNeeded(id))
    models.splice(last, 1)
  }
  return models
}
