import { fittingFallback, type NamedModel, type RoutingChoice } from './routing-choice.ts'

// Help for who writes a routing. Nothing is asked of the backend.

/** Selects the models that the instructions name. */
export async function matchModelsToInstructions(
  choice: RoutingChoice,
  instructions: string,
  models: readonly NamedModel[],
): Promise<RoutingChoice> {
  const named = models.filter(model => isNamedIn(instructions, model)).map(({ id }) => id)
  const candidates = [named, choice.candidates].find(({ length }) => length > 0) ?? models.map(({ id }) => id)
  return {
    ...choice,
    preset: 'custom',
    candidates,
    fallback: fittingFallback(choice.fallback, candidates),
    prompt: instructions,
  }
}

export type RoutingPreview = { readonly model: string; readonly fallback: boolean; readonly reason: string }

/** Which model a request would get. */
export async function previewRouting(
  { preset, candidates, fallback }: RoutingChoice,
  example: string,
  models: readonly NamedModel[],
): Promise<RoutingPreview> {
  const selected = models.filter(({ id }) => candidates.includes(id))
  const named = selected.find(model => isNamedIn(example, model))
  if (named) return { model: named.id, fallback: false, reason: `Matched ${named.name} from the sample message.` }

  const model = fallback || selected[0]?.id || ''
  const name = models.find(({ id }) => id === model)?.name || model
  return {
    model,
    fallback: model === fallback,
    reason: `Selected ${name} using the ${preset} routing fallback.`,
  }
}

function isNamedIn(text: string, { id, name }: NamedModel): boolean {
  const folded = text.toLowerCase()
  return [id, name].some(known => folded.includes(known.toLowerCase()))
}
