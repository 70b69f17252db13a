import { sameValue } from '#kit/core/state/store.ts'

type Remembered = {
  readonly label: string
  readonly value: unknown
  readonly keywords?: readonly string[]
}

export type RememberedLabels = {
  readonly get: (key: string) => Remembered | undefined
  readonly all: () => Iterable<readonly [key: string, remembered: Remembered]>
  readonly remember: (key: string, label: string, value: unknown, keywords?: readonly string[]) => void
  /** Rises whenever a label or its keywords change. */
  readonly version: () => number
}

/** Keeps labels and values known after their items are gone, as those of a closed popup. */
export function createRememberedLabels(): RememberedLabels {
  const known = new Map<string, Remembered>()
  let version = 0
  return {
    get: key => known.get(key),
    all: () => known,
    remember: (key, label, value, keywords) => {
      const previous = known.get(key)
      if (previous?.label !== label || !sameValue(previous.keywords, keywords)) version++
      known.set(key, { label, value, keywords })
    },
    version: () => version,
  }
}
