import { z } from '#core/zod.ts'
import { flagKeys, type FlagKey, type RemoteFlag } from './flag-catalogue.ts'

export const OVERRIDES_KEY = 'zul:dev-flags:v1'

/** What a developer has set on this computer, whatever the backend says. */
export type FlagOverrides = Readonly<Partial<Record<FlagKey, boolean>>>

/** A flag as screens and the developer tools see it. */
export type MergedFlag = Pick<RemoteFlag, 'key' | 'label' | 'surface' | 'description' | 'defaultValue' | 'reason'> & {
  readonly remote: boolean
  readonly remoteSource: RemoteFlag['source']
  readonly override?: boolean
  readonly effective: boolean
  readonly source: RemoteFlag['source'] | 'override'
}

export const mergeFlags = (flags: readonly RemoteFlag[], overrides: FlagOverrides): readonly MergedFlag[] =>
  flags.map(({ value, source, ...flag }) => {
    const override = overrides[flag.key]
    return {
      ...flag,
      remote: value,
      remoteSource: source,
      override,
      effective: override ?? value,
      source: override === undefined ? source : 'override',
    }
  })

const storedOverrides = z.record(z.string(), z.unknown())

export function readOverrides(): FlagOverrides {
  try {
    const stored = storedOverrides.parse(JSON.parse(localStorage.getItem(OVERRIDES_KEY) ?? '{}'))
    return Object.fromEntries(flagKeys.map(key => [key, stored[key]]).filter(([, value]) => typeof value === 'boolean'))
  } catch {
    return {} // no storage, or not ours
  }
}

export function storeOverrides(overrides: FlagOverrides): void {
  try {
    if (Object.keys(overrides).length === 0) localStorage.removeItem(OVERRIDES_KEY)
    else localStorage.setItem(OVERRIDES_KEY, JSON.stringify(overrides))
  } catch {
    // they last as long as the page
  }
}
