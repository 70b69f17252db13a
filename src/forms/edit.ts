/** A value while somebody may change it. The last one that is known to be saved is its base. */
export type Edit<Value> = {
  readonly base: Value
  readonly draft: Value
  /** Typed, and not saved yet; or overtaken, when somebody else has saved another value since. */
  readonly status: 'idle' | 'typed' | 'overtaken' | 'saving' | 'saved' | 'error'
  /** Why it isn't saved, or can't be as it is. */
  readonly error: string
}

export const unchanged = <Value>(value: Value, status: 'idle' | 'saved' = 'idle'): Edit<Value> => ({
  base: value,
  draft: value,
  status,
  error: '',
})

/** A problem is why the draft can't be saved as it is. */
export function typed<Value>(edit: Edit<Value>, draft: Value, problem: string): Edit<Value> {
  const { base, status, error } = edit
  if (status === 'overtaken') return { base, draft, status, error: problem }
  if (Object.is(draft, base)) return unchanged(base)
  return status === 'error' && !problem
    ? { base, draft, status, error }
    : { base, draft, status: 'typed', error: problem }
}

/** What a new value from outside changes. What the person is typing stays. */
export function heard<Value>(edit: Edit<Value>, value: Value): Edit<Value> {
  const { base, draft, status, error } = edit
  // Nothing can be typed while it saves, and by now the value is in the hands of who stores it.
  if (status === 'saving') return unchanged(value, 'saved')
  if (Object.is(draft, base)) return { ...edit, base: value, draft: value }
  // Only the answer was lost.
  if (Object.is(draft, value)) return unchanged(value)
  if (Object.is(value, base)) return edit
  return { base: value, draft, status: 'overtaken', error: status === 'error' ? '' : error }
}

/** A refusal leaves the person what they typed, also since. What was picked gives way to what stands there. */
export function refused<Value>(
  { base, draft }: Edit<Value>,
  sent: Value,
  typedValue: Value | undefined,
  reason: string,
  isOvertaken: boolean,
): Edit<Value> {
  if (typedValue === undefined) return { base, draft: base, status: 'error', error: reason }
  const kept = { base, draft: [sent, base].includes(draft) ? typedValue : draft }
  return isOvertaken ? { ...kept, status: 'overtaken', error: '' } : { ...kept, status: 'error', error: reason }
}
