import { decimalsOf, roundTo } from '#kit/behaviours/numbers/step-grid.ts'
import type { OpsFlag } from '#modules/ops/data.ts'
import type { OpsData } from './ops-data.ts'

/** What the inspector shows. */
export type OpsTarget = { readonly kind: 'user' | 'server' | 'tenant'; readonly id: string }

const MINUTE_MS = 60_000

/** How old it is, in whole units. Another computer's clock may be ahead. */
export function opsAgo(time: string | number | Date, now: number = Date.now()): string {
  const minutes = Math.floor((now - Number(new Date(time))) / MINUTE_MS)
  if (minutes < 1) return 'just now'
  if (minutes < 60) return `${minutes}m ago`
  const hours = Math.floor(minutes / 60)
  return hours < 24 ? `${hours}h ago` : `${Math.floor(hours / 24)}d ago`
}

type Flags = readonly Pick<OpsFlag, 'key' | 'value'>[]

export function numberFlag(flags: Flags, key: string, fallback: number): number {
  const value = valueOf(flags, key)
  return typeof value === 'number' ? value : fallback
}

export function stringFlag(flags: Flags, key: string, fallback: string): string {
  const value = valueOf(flags, key)
  return typeof value === 'string' ? value : fallback
}

const valueOf = (flags: Flags, key: string) => flags.find(flag => flag.key === key)?.value

type Directory = Pick<OpsData, 'users' | 'servers' | 'tenants'>

export function targetName({ kind, id }: OpsTarget, directory: Directory): string {
  const rows: readonly { readonly id: string; readonly name: string }[] = directory[`${kind}s`]
  return rows.find(row => row.id === id)?.name ?? id
}

/** With as many decimals as the step has. */
export const roundToStep = (value: number, step: number): number => roundTo(value, decimalsOf(step))
