import type { Model } from '#modules/model/data.ts'
import { makerLabel, makerOf } from '#src/models/makers/model-makers.ts'
import type { ShownModel } from '#src/models/shown-model.ts'

export type Gateway = Model['gateway']
export type ModelConnection = { readonly gateway: Gateway; readonly label: string }

const CONNECTIONS: readonly ModelConnection[] = [
  { gateway: 'cloudflare', label: 'Cloudflare' },
  { gateway: 'vercel', label: 'Vercel' },
]

export const modelGateway = ({ gateway = 'cloudflare' }: ShownModel): Gateway => gateway

/** The gateways through which at least one of the models is reached. */
export const modelConnections = (models: readonly ShownModel[]): readonly ModelConnection[] =>
  CONNECTIONS.filter(({ gateway }) => models.some(model => modelGateway(model) === gateway))

/** One name, however many gateways lead to it. */
export type ModelRow = {
  readonly key: string
  readonly name: string
  readonly ids: readonly string[]
  readonly routes: ReadonlyMap<Gateway, ShownModel>
}
export type ModelGroup = {
  readonly maker: string
  readonly label: string
  readonly models: readonly ShownModel[]
  readonly rows: readonly ModelRow[]
}

export const queryWords = (query: string): readonly string[] => query.toLowerCase().split(/\s+/).filter(Boolean)

/** The models that match, by who makes them. */
export function groupModelsByMaker(
  models: readonly ShownModel[],
  query: string,
  descending: boolean,
): readonly ModelGroup[] {
  const words = queryWords(query)
  const matches = (model: ShownModel) => {
    const text = `${model.name} ${makerLabel(makerOf(model))} ${model.id}`.toLowerCase()
    return words.every(word => text.includes(word))
  }
  const direction = descending ? -1 : 1
  const byText = (one: string, other: string) => direction * one.localeCompare(other, undefined, { numeric: true })
  return [...Map.groupBy(models.filter(matches), makerOf)]
    .map(([maker, made]) => ({
      maker,
      label: makerLabel(maker),
      models: made,
      rows: rowsOf(made).toSorted((one, other) => byText(one.name, other.name)),
    }))
    .toSorted((one, other) => byText(one.label, other.label))
}

function rowsOf(models: readonly ShownModel[]): readonly ModelRow[] {
  const rows: { key: string; name: string; ids: string[]; routes: Map<Gateway, ShownModel> }[] = []
  for (const model of models) {
    const key = model.name.toLowerCase()
    const gateway = modelGateway(model)
    const row = rows.find(known => known.key === key && !known.routes.has(gateway))
    row?.ids.push(model.id)
    row?.routes.set(gateway, model)
    if (!row) rows.push({ key, name: model.name, ids: [model.id], routes: new Map([[gateway, model]]) })
  }
  return rows
}

/** Whether all of the models may be used, none, or some. */
export function selectionState(ids: readonly string[], hidden: ReadonlySet<string>): boolean | 'indeterminate' {
  const hiddenCount = ids.filter(id => hidden.has(id)).length
  if (hiddenCount === 0) return true
  return hiddenCount === ids.length ? false : 'indeterminate'
}
