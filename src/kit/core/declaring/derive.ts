import type { ComponentContext, OptionKinds, OptionValues } from './declaration.ts'
import type { Lenient } from './lenient.ts'
import type { Store } from '../state/store.ts'

/** Keeps state keys in step with the options. */
export function deriveFromOptions<O extends OptionKinds, S extends object>(
  { store }: ComponentContext<O, S>,
  keys: readonly (keyof S)[],
  derive: (derived: Partial<S>, state: S, options: OptionValues<O>) => Partial<S> | undefined,
) {
  const deriveAny: Lenient<[derived: Partial<S>, state: S, options: object], Partial<S> | undefined> = derive
  const derivations = (store.derivations ??= [])
  derivations.push((derived, state, options) => {
    const result = deriveAny(derived ?? {}, state, options)
    return result ? { ...derived, ...pick(result, keys) } : derived
  })
}

/** Keeps state keys in step with others. With `live` false, changes of live keys alone don't count. */
export function deriveFromState<S extends object>(
  { store }: { readonly store: Store<S> },
  keys: readonly (keyof S)[],
  derive: (state: S) => Partial<S> | undefined,
  { live = true }: { readonly live?: boolean } = {},
) {
  const derivations = (store.derivations ??= [])
  derivations.push((derived, state) => {
    if (!derived) return derived
    const shown = { ...state, ...derived }
    const result = store.view(shown, () => derive(shown))
    return { ...derived, ...pick({ ...shown, ...result }, keys) }
  })
  store.subscribe(liveOnly => {
    if (liveOnly && !live) return
    const result = derive(store.get())
    if (result) store.set(pick(result, keys))
  })
}

function pick<S extends object>(state: Partial<S>, keys: readonly (keyof S)[]): Partial<S> {
  const picked: Partial<S> = {}
  for (const key of keys) if (key in state) picked[key] = state[key]
  return picked
}
