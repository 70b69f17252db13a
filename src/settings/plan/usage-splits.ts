import type { Standing } from '#modules/billing/data.ts'
import { LEAST_SHOWN_MICROS } from '../billing/money.ts'

/** One way to divide what was used. */
export type UsageSplit = {
  readonly id: 'meters' | 'projects' | 'bots' | 'models'
  readonly label: string
  readonly rows: readonly UsageRow[]
}
export type UsageRow = {
  readonly key: string
  readonly label: string
  readonly detail?: string
  readonly micros: number
}

/** What a unit costs where no meter tells. */
const NEURON_MICROS = 11
const SECOND_MICROS = 100_000 / 3600

const REST = 'rest'

/** Those that tell something. Without any, what was used is shown as a whole. */
export function usageSplits(
  { meters = [], breakdown = [] }: Pick<Standing, 'meters' | 'breakdown'>,
  usedMicros: number,
): readonly UsageSplit[] {
  const neuronMicros = priceOf(meters, 'aiNeurons') ?? NEURON_MICROS
  const secondMicros = priceOf(meters, 'sandboxSeconds') ?? SECOND_MICROS
  const costs = breakdown.map(({ model, aiNeurons = 0, sandboxSeconds = 0 }) => ({
    model,
    ai: aiNeurons * neuronMicros,
    sandbox: sandboxSeconds * secondMicros,
  }))
  const total = sum(costs.map(({ ai, sandbox }) => ai + sandbox))
  const splits: readonly UsageSplit[] = [
    { id: 'meters', label: 'Meters', rows: meterRows(meters) },
    {
      id: 'projects',
      label: 'Projects',
      rows: rowOf('outside', 'Bots outside projects', 'In DMs and channels', total),
    },
    {
      id: 'bots',
      label: 'Bots',
      rows: rowOf('other', 'Other bots', 'Bots that were removed, or use with no bot named', total),
    },
    { id: 'models', label: 'Models', rows: modelRows(costs) },
  ]
  const finished = splits.map(split => ({ ...split, rows: withRest(split.rows, usedMicros) }))
  const telling = finished.filter(({ rows }) => rows.some(({ key }) => key !== REST))
  return telling.length > 0 ? telling : finished.slice(0, 1).filter(({ rows }) => rows.length > 0)
}

type Meters = NonNullable<Standing['meters']>
type Cost = { readonly model: string | undefined; readonly ai: number; readonly sandbox: number }

function priceOf(meters: Meters, name: string): number | undefined {
  const meter = meters.find(known => known.meter === name)
  return meter && meter.quantity > 0 ? meter.costMicros / meter.quantity : undefined
}

function meterRows(meters: Meters): readonly UsageRow[] {
  const groups = [
    { key: 'aiNeurons', label: 'Bot AI', detail: undefined },
    { key: 'sandboxSeconds', label: 'Bot sandbox time', detail: hoursOf },
  ]
  return groups.flatMap(({ key, label, detail }) => {
    const known = meters.filter(({ meter }) => meter === key)
    if (known.length === 0) return []
    const micros = sum(known.map(({ costMicros }) => costMicros))
    return { key, label, micros, ...(detail && { detail: detail(sum(known.map(({ quantity }) => quantity))) }) }
  })
}

const TEN_HOURS = 36_000
const hoursOf = (seconds: number) => `${(seconds / 3600).toFixed(seconds >= TEN_HOURS ? 0 : 1)} hours`

function modelRows(costs: readonly Cost[]): readonly UsageRow[] {
  const byModel = new Map<string, number>()
  for (const { model, ai } of costs) if (model) byModel.set(model, (byModel.get(model) ?? 0) + ai)
  const sandbox = sum(costs.map(cost => cost.sandbox))
  return [
    ...Array.from(byModel, ([model, micros]) => ({ key: `model ${model}`, label: model, micros })),
    ...rowOf('sandbox', 'Sandbox time', "Not AI: the time a bot's sandbox was up", sandbox),
  ]
}

const rowOf = (key: string, label: string, detail: string, micros: number): readonly UsageRow[] =>
  micros > 0 ? [{ key, label, detail, micros }] : []

/** The most first, without what would be shown as nothing, and then what none of them holds. */
function withRest(rows: readonly UsageRow[], usedMicros: number): readonly UsageRow[] {
  const isShown = ({ micros }: UsageRow) => micros >= LEAST_SHOWN_MICROS
  const rest = {
    key: REST,
    label: 'Not split yet',
    detail: "Use Platform counted that isn't in a line above",
    micros: usedMicros - sum(rows.map(({ micros }) => micros)),
  }
  const shown = rows.filter(isShown).toSorted((a, b) => b.micros - a.micros)
  return isShown(rest) ? [...shown, rest] : shown
}

const sum = (numbers: readonly number[]) => numbers.reduce((total, number) => total + number, 0)
