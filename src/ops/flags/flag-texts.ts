import type { OpsFlag } from '#modules/ops/data.ts'

type Flag = Pick<OpsFlag, 'key' | 'value'>

const values: Record<string, (value: OpsFlag['value']) => string> = {
  health: value => `${value}%`,
  'voice-cap-hours': value => `${value}h`,
  'charge-gap-share': value => `±${value}%`,
  'signup-limit-per-hour': value => `${value}/hr`,
}
const summaries: Record<string, (value: OpsFlag['value']) => string> = {
  health: value => `${value}% rollout`,
  'decision-gateway': value => (value === 'cloudflare' ? 'cloudflare (Marlo)' : 'vercel (Tesk)'),
  'voice-cap-hours': value => `${value}h / mo`,
  'charge-gap-share': value => `±${value}%`,
  'signup-limit-per-hour': value => `${value} / hr`,
}

export const flagValueText = (flag: Flag): string => textOf(values, flag)
export const flagSummaryText = (flag: Flag): string => textOf(summaries, flag)

const textOf = (texts: typeof values, { key, value }: Flag) =>
  (Object.hasOwn(texts, key) && texts[key]?.(value)) || String(value)
