import type { Ref } from 'react'

export type AnyRef = NonNullable<Ref<unknown>>
const combined = new WeakMap<AnyRef, WeakMap<AnyRef, AnyRef>>()

/** One reference for two; the same one each time, since React attaches anew when it changes. */
export function combineRefs(first: AnyRef, second: AnyRef): AnyRef {
  const partners = combined.get(first) ?? new WeakMap<AnyRef, AnyRef>()
  combined.set(first, partners)
  const known = partners.get(second)
  if (known) return known
  const both = (value: unknown) => {
    const ends = [attach(first, value), attach(second, value)]
    return () => ends.forEach(end => end())
  }
  partners.set(second, both)
  return both
}

function attach(ref: AnyRef, value: unknown): () => void {
  if (typeof ref === 'function') {
    const cleanup = ref(value)
    return typeof cleanup === 'function' ? cleanup : () => ref(null)
  }
  ref.current = value
  return () => {
    ref.current = null
  }
}
