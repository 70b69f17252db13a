import type { Model } from '#modules/model/data.ts'
import { makerLabel, makerOf } from './makers/model-makers.ts'

/** A model as lists of models show it. */
export type ShownModel = Pick<Model, 'id' | 'name'> & {
  /** Who makes it. */
  readonly provider: string
  readonly gateway?: Model['gateway']
}

/** As the catalogue has it. */
export const toShownModel = ({ id, name, maker, gateway }: Model): ShownModel => ({
  id,
  name,
  provider: maker,
  gateway,
})

const FIRST = ['anthropic', 'openai']

/** Models by who makes them; each maker's in the order given. */
export function groupModelsByMaker<M extends ShownModel>(
  models: readonly M[],
): readonly { readonly maker: string; readonly models: readonly M[] }[] {
  const groups = Map.groupBy(models, makerOf)
  const rank = (maker: string) => (FIRST.includes(maker) ? FIRST.indexOf(maker) : FIRST.length)
  return [...groups]
    .map(([maker, made]) => ({ maker, models: made }))
    .sort((a, b) => rank(a.maker) - rank(b.maker) || makerLabel(a.maker).localeCompare(makerLabel(b.maker)))
}
