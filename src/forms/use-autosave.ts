import { useRef, useState } from 'react'
import { failureMessage } from '#src/backend/failure-message.ts'

type AutosaveStatus = 'idle' | 'saving' | 'saved' | 'error'

export type AutosaveOptions<Value> = {
  /** As it is saved. */
  readonly value: Value
  readonly onSave: (value: Value) => unknown
  /** An emptied field goes back to what is saved. */
  readonly required?: boolean
  readonly disabled?: boolean
  readonly defaultStatus?: AutosaveStatus
  readonly defaultError?: string
}

type Autosaved<Value> = {
  /** The last value that came from outside. */
  readonly seen: Value
  /** The last one known to be saved. */
  readonly base: Value
  readonly draft: Value
  readonly status: AutosaveStatus
  readonly error: string
}

/** One value that saves itself when the person has finished with it. */
export function useAutosave<Value>(options: AutosaveOptions<Value>) {
  const { value, onSave, required = false, disabled = false, defaultStatus = 'idle', defaultError = '' } = options
  const [state, setState] = useState<Autosaved<Value>>(() => ({
    seen: value,
    base: value,
    draft: value,
    status: defaultStatus,
    error: defaultError,
  }))
  const { seen, base, draft, status } = state
  const isSaving = useRef(false)
  const change = (changes: Partial<Autosaved<Value>>) => setState(current => ({ ...current, ...changes }))

  // What the person is typing stays.
  if (!Object.is(value, seen)) change({ seen: value, base: value, ...(Object.is(draft, base) && { draft: value }) })

  /** Saves a value; after a failure the field shows the other one. */
  const store = async (next: Value, afterFailure: Value) => {
    if (isSaving.current || disabled) return
    if (Object.is(next, base)) return change({ draft: base, error: '', ...(status === 'error' && { status: 'idle' }) })
    isSaving.current = true
    change({ draft: next, status: 'saving', error: '' })
    try {
      await onSave(next)
      change({ base: next, draft: next, status: 'saved' })
    } catch (error) {
      const message = failureMessage(error, 'Couldn’t save. Try again.')
      change({ draft: afterFailure, status: 'error', error: message })
    } finally {
      isSaving.current = false
    }
  }

  return {
    ...state,
    required,
    edit: (next: Value) => change({ draft: next, ...(status === 'saved' && { status: 'idle' }) }),
    /** Saves what was typed. It isn't lost when that fails. */
    saveDraft(typed = draft) {
      const next = typeof typed === 'string' ? (typed.trim() as typeof typed) : typed
      if (required && next === '') return change({ draft: base })
      void store(next, typed)
    },
    /** Saves what was picked. */
    save: (next: Value) => void store(next, base),
    /** False when there is nothing to take back. */
    revert(): boolean {
      if (Object.is(draft, base) && status !== 'error') return false
      change({ draft: base, status: 'idle', error: '' })
      return true
    },
  }
}
