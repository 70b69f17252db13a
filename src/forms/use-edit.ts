import { useRef, useState, useSyncExternalStore } from 'react'
import { randomId } from '#core/random-id.ts'
import { saveFailureText } from '#src/backend/failure-message.ts'
import { setDraft, shownIn, subscribeDrafts, type TextPlace } from '#src/host/drafts/drafts.ts'
import { endText, returnText, sendText } from '#src/host/drafts/sent-texts.ts'
import { joinScreenCall } from '#src/lib/asked-first.ts'
import { useDepsEffect } from '#src/lib/use-effects.ts'
import { useSteady } from '#src/lib/use-steady.ts'
import { isOvertaken } from '#src/records/record-errors.ts'

/** Said of a text that only this computer has. */
export const UNSAVED_TEXT = 'This isn’t saved yet.'

export type EditOptions<Value> = {
  /** As it is saved. */
  readonly value: Value
  /** A command that is sent under the id may outlast the page, and its text is then in good hands. */
  readonly onSave: (value: Value, requestId: string) => unknown
  /** How a typed value reads once it is saved. */
  readonly tidy?: (value: Value) => Value
  /** There a text outlasts its field, and the page, until it is saved or given up. */
  readonly place?: TextPlace
  /** An emptied field goes back to what is saved. */
  readonly required?: boolean
  readonly disabled?: boolean
  readonly defaultStatus?: 'idle' | Try<Value>['state']
  readonly defaultError?: string
}

/** What was typed, and what it is to replace. */
type Unsaved<Value> = { readonly text: Value; readonly over: Value }

/** The last try to save. It tells what the field shows until another value comes from outside. */
type Try<Value> = {
  readonly next: Value
  readonly seen: Value
  readonly isOver?: boolean
  readonly state: 'saving' | 'saved' | 'error'
  /** Without one somebody else was quicker. */
  readonly reason?: string
}

/** One value that a person changes and then saves. What they type stays, whatever comes from outside meanwhile. */
export function useEdit<Value>(options: EditOptions<Value>) {
  const { value, onSave, tidy = trimmed, place, required = false, disabled = false } = options
  const { defaultStatus: state = 'idle', defaultError: reason = '' } = options
  const kept = useSyncExternalStore(subscribeDrafts, () => (place === undefined ? undefined : shownIn(place)[0]))
  const [own, setOwn] = useState<Unsaved<Value>>()
  const [typed, setTyped] = useState<{ readonly problem: string }>()
  const [last, setLast] = useState(
    state === 'idle' ? undefined : ({ next: value, seen: value, state, reason } as Try<Value>),
  )
  const underWay = useRef<Try<Value>>(undefined)
  const { seen } = useSteady({ seen: () => value })

  const current = last && !last.isOver && Object.is(last.seen, value) ? last : undefined
  const base = current?.state === 'saved' ? current.next : value
  // Only texts are kept.
  const unsaved = kept ? { text: kept.text as Value, over: (kept.over ?? '') as Value } : own
  const isUnsaved = unsaved !== undefined && !Object.is(unsaved.text, base)
  const draft = current?.state === 'saving' ? current.next : isUnsaved ? unsaved.text : base
  const problem = isUnsaved ? (typed?.problem ?? '') : ''

  const statusOf = () => {
    if (current?.state === 'saving') return 'saving'
    if (current?.state === 'error') return current.reason === undefined ? 'overtaken' : 'error'
    if (!isUnsaved) return last && Object.is(last.next, base) ? 'saved' : 'idle'
    if (!Object.is(unsaved.over, base)) return 'overtaken'
    return typed ? 'typed' : 'error'
  }
  const status = statusOf()
  const error = problem || (status === 'error' ? (current?.reason ?? UNSAVED_TEXT) : '')

  const keep = (next?: Unsaved<Value>) => {
    if (place === undefined) setOwn(next)
    else if (next) setDraft(place, String(next.text), String(next.over))
    else setDraft(place, '')
  }
  const revert = () => {
    keep()
    if (current?.state === 'error') setLast(undefined)
  }
  useDepsEffect([place, value], () => {
    setLast(now => (now && !Object.is(now.seen, value) ? { ...now, isOver: true } : now))
    if (place !== undefined && shownIn(place)[0]?.text === value) setDraft(place, '') // only the answer was lost
  })

  /** Saves a value. After a failure the field shows what was typed, or else what is saved. */
  const save = async (next: Value, text?: Value) => {
    if (status === 'saving' || disabled || (underWay.current && Object.is(underWay.current.next, next))) return
    if (Object.is(next, base)) return revert()
    const begun: Try<Value> = { next, seen: value, state: 'saving' }
    underWay.current = begun
    setLast(begun)
    const isKept = place !== undefined && text !== undefined
    const id = isKept ? sendText(place, String(text), String(base)) : randomId()
    setOwn(undefined)
    const settle = (outcome: Partial<Try<Value>>) => {
      if (underWay.current !== begun) return
      underWay.current = undefined
      setLast(now => ({ ...begun, ...now, ...outcome }))
    }
    try {
      await joinScreenCall(true, () => onSave(next, id))
      endText(id)
      settle({ state: 'saved' })
    } catch (failure) {
      if (isKept) returnText(id)
      else if (text !== undefined) setOwn(since => since ?? { text, over: base })
      const why = text !== undefined && isOvertaken(failure) ? undefined : saveFailureText(failure)
      settle({ state: 'error', reason: why, seen: seen(), isOver: false })
    }
  }
  const saveDraft = (given = draft) => {
    if (problem) return
    const next = tidy(given)
    if (required && next === '') revert()
    else void save(next, given)
  }

  return {
    base,
    draft,
    /** Typed, and not saved yet; or overtaken, when somebody else has saved another value since. */
    status,
    /** Why it isn't saved, or can't be as it is. */
    error,
    required,
    /** A problem is why the text can't be saved as it is. */
    edit(text: Value, why = '') {
      setTyped({ problem: why })
      keep(Object.is(text, base) ? undefined : { text, over: isUnsaved ? unsaved.over : base })
    },
    /** Saves what was typed, unless it would replace somebody else's unseen. It isn't lost when that fails. */
    saveDraft(given = draft) {
      if (status !== 'overtaken') saveDraft(given)
    },
    /** Saves what was typed in the place of somebody else's. */
    saveOver: () => saveDraft(),
    /** Saves what was picked. */
    save: (next: Value) => void save(next),
    /** False when there is nothing to take back. */
    revert: (): boolean => {
      if (Object.is(draft, base) && status !== 'error') return false
      revert()
      return true
    },
  }
}

const trimmed = <Value>(value: Value): Value => (typeof value === 'string' ? (value.trim() as typeof value) : value)
