import { routingOptionId, type RoutingChoice } from '../routing/routing-choice.ts'
import type { ShownModel } from '../shown-model.ts'
import { fullModelName } from './model-label.tsx'

/** A routing that can be chosen in place of one model. */
export type RoutingOption = {
  readonly value: string
  readonly name: string
  readonly description: string
  /** Its own instructions can be written. */
  readonly editable: boolean
  readonly policy: RoutingChoice
}

/** The others are known by name only, for bots that have them. */
const OFFERED = [routingOptionId('balanced'), routingOptionId('custom')]
export const offeredOptions = (options: readonly RoutingOption[]) =>
  options.filter(({ value }) => OFFERED.includes(value))

/** The models that say what an option does. */
export function modelsOfOption(
  { policy: { preset, candidates, uses, fallback } }: RoutingOption,
  models: readonly ShownModel[],
): readonly ShownModel[] {
  const tells = (id: string) => preset === 'custom' || uses[id] !== undefined || id === fallback
  return models.filter(({ id }) => candidates.includes(id) && tells(id))
}

/** What is chosen, in words. */
export function modelValueLabel(
  value: string | null,
  models: readonly ShownModel[],
  options: readonly RoutingOption[] = [],
): string {
  const option = options.find(known => known.value === value)
  if (option) return option.name
  if (value === null) return 'Automatic'
  const model = models.find(({ id }) => id === value)
  return model ? fullModelName(model) : `${value} · unavailable`
}
