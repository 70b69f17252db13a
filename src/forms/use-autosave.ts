import { useEffect, useRef, useState } from 'react'
import { getDraft, setDraft } from '#src/host/drafts/drafts.ts'
import { failureMessage } from '#src/backend/failure-message.ts'
import { useSteady } from '#src/lib/use-steady.ts'

/** Said of a text that only this computer has. */
export const UNSAVED_TEXT = 'This isn’t saved yet.'

type AutosaveStatus = 'idle' | 'saving' | 'saved' | 'error'

export type AutosaveOptions<Value> = {
  /** As it is saved. */
  readonly value: Value
  readonly onSave: (value: Value) => unknown
  /** How a typed value reads once it is saved. */
  readonly tidy?: (value: Value) => Value
  /** Under this name a text outlasts the page until it is saved or given up. */
  readonly keptAs?: string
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
  /** Why it isn't saved. */
  readonly error: string
  /** Somebody saved another value while this one was being typed. */
  readonly overtaken: boolean
  /** Why the draft can't be saved as it is; empty when it can. */
  readonly problem: string
}

/** One value that saves itself when the person has finished with it. */
export function useAutosave<Value>(options: AutosaveOptions<Value>) {
  const { value, onSave, tidy = trimmed, keptAs, required = false, disabled = false } = options
  const [state, setState] = useState<Autosaved<Value>>(() => {
    const kept = keptAs === undefined ? '' : getDraft(keptAs)
    const isKept = kept !== '' && !Object.is(kept, value)
    const isSame = keptAs !== undefined && Object.is(getDraft(writtenOver(keptAs)), value)
    return {
      seen: value,
      base: value,
      draft: isKept ? (kept as Value) : value, // only texts are kept
      status: options.defaultStatus ?? 'idle',
      error: options.defaultError ?? (isKept && isSame ? UNSAVED_TEXT : ''),
      overtaken: isKept && !isSame,
      problem: '',
    }
  })
  const { seen, base, draft, status, overtaken, problem } = state
  const latestSave = useRef<{ readonly value: Value }>(undefined)
  const change = (changes: Partial<Autosaved<Value>>) => setState(current => ({ ...current, ...changes }))

  if (!Object.is(value, seen)) change(heard(state, value))

  const keep = (text: Value) => {
    if (keptAs === undefined) return
    const isUnsaved = !Object.is(text, base)
    setDraft(keptAs, isUnsaved ? String(text) : '')
    if (!overtaken || !isUnsaved) setDraft(writtenOver(keptAs), isUnsaved ? String(base) : '')
  }

  /** Saves a value; after a failure the field shows the other one. */
  const store = async (next: Value, afterFailure: Value) => {
    const isUnderWay = latestSave.current !== undefined && Object.is(latestSave.current.value, next)
    if (status === 'saving' || isUnderWay || disabled) return
    keep(base)
    if (Object.is(next, base)) {
      return change({ draft: base, error: '', overtaken: false, ...(status === 'error' && { status: 'idle' }) })
    }
    const save = { value: next }
    latestSave.current = save
    change({ draft: next, status: 'saving', error: '', overtaken: false })
    const end = (how: (current: Autosaved<Value>) => Partial<Autosaved<Value>>) => {
      if (latestSave.current !== save) return
      latestSave.current = undefined
      setState(current => ({ ...current, ...how(current) }))
    }
    try {
      await onSave(next)
      end(current => (current.status === 'saving' ? { base: next, draft: next, status: 'saved' } : {}))
    } catch (error) {
      // The field may be gone by now. Who typed on meanwhile keeps that.
      if (latestSave.current === save && keptAs !== undefined && !getDraft(keptAs)) keep(afterFailure)
      end(current => ({
        // Who typed on meanwhile keeps that.
        ...([next, current.base].includes(current.draft) && { draft: afterFailure }),
        status: 'error',
        error: failureMessage(error, 'Couldn’t save. Try again.'),
        overtaken: false,
      }))
    }
  }

  const saveDraft = (typed = draft) => {
    if (problem) return
    const next = tidy(typed)
    if (required && next === '') return change({ draft: base })
    void store(next, typed)
  }
  const revert = () => {
    keep(base)
    change({ draft: base, status: 'idle', error: '', overtaken: false, problem: '' })
  }

  const { leave } = useSteady({
    leave() {
      if (Object.is(draft, base) || status === 'saving' || status === 'error') return
      if (!overtaken) saveDraft()
    },
  })
  // A field that goes with its screen is never blurred.
  useEffect(() => leave, [leave])
  useEffect(() => {
    if (keptAs === undefined || !Object.is(getDraft(keptAs), value)) return
    setDraft(keptAs, '') // it was saved, and only the answer was lost
    setDraft(writtenOver(keptAs), '')
  }, [keptAs, value])

  return {
    ...state,
    required,
    edit(next: Value, nextProblem = '') {
      keep(next)
      change({ draft: next, problem: nextProblem, ...(status === 'saved' && { status: 'idle' }) })
    },
    /** Saves what was typed, unless it would replace somebody else's unseen. It isn't lost when that fails. */
    saveDraft(typed = draft) {
      if (!overtaken) saveDraft(typed)
    },
    /** Saves what was typed in the place of somebody else's. */
    saveOver: () => saveDraft(),
    /** Saves what was picked. */
    save: (next: Value) => void store(next, base),
    /** False when there is nothing to take back. */
    revert: (): boolean => {
      if (Object.is(draft, base) && status !== 'error') return false
      revert()
      return true
    },
  }
}

/** Where it is kept what a kept text was to replace: another value by now is somebody else's. */
const writtenOver = (keptAs: string) => `${keptAs}:over`

/** What a new value from outside changes. What the person is typing stays. */
function heard<Value>({ base, draft, status, overtaken }: Autosaved<Value>, value: Value): Partial<Autosaved<Value>> {
  const now = { seen: value, base: value }
  // Nothing can be typed while it saves, and by now the value is in the hands of who stores it.
  if (status === 'saving') return { ...now, draft: value, status: 'saved' }
  if (Object.is(draft, base)) return { ...now, draft: value }
  // Only the answer was lost.
  if (Object.is(draft, value)) return { ...now, status: 'idle', error: '', overtaken: false }
  return { ...now, overtaken: Object.is(value, base) ? overtaken : true }
}

const trimmed = <Value>(value: Value): Value => (typeof value === 'string' ? (value.trim() as typeof value) : value)
