import { useEffect, useRef, useState, useSyncExternalStore } from 'react'
import { randomId } from '#core/random-id.ts'
import { failureMessage } from '#src/backend/failure-message.ts'
import { getDraft, setDraft, subscribeDrafts, type TextPlace } from '#src/host/drafts/drafts.ts'
import { noteWriting } from '#src/host/drafts/lost-drafts.ts'
import { endText, returnText, sendText } from '#src/host/drafts/sent-texts.ts'
import { getRemembered, remember } from '#src/host/remembered.ts'
import { isOvertaken } from '#src/records/record-errors.ts'
import { type Edit, heard, refused, typed, unchanged } from './edit.ts'

/** Said of a text that only this computer has. */
export const UNSAVED_TEXT = 'This isn’t saved yet.'
/** Said of a failure that has no words of its own. */
export const COULD_NOT_SAVE = 'Couldn’t save. Try again.'

export type EditOptions<Value> = {
  /** As it is saved. */
  readonly value: Value
  /**
   * A command that is sent under the id may outlast the page, and its text is then in good hands. What it replaces goes
   * along, so that it is refused as overtaken where somebody else has saved another one since.
   */
  readonly onSave: (value: Value, requestId: string, replaced: Value) => unknown
  /** How a typed value reads once it is saved. */
  readonly tidy?: (value: Value) => Value
  /** There a text outlasts its field, and the page, until it is saved or given up. */
  readonly place?: TextPlace
  /** An emptied field goes back to what is saved. */
  readonly required?: boolean
  readonly disabled?: boolean
  readonly defaultStatus?: Edit<Value>['status']
  readonly defaultError?: string
}

/** One value that a person changes and then saves. */
export function useEdit<Value>(options: EditOptions<Value>) {
  const { value, onSave, tidy = trimmed, place, required = false, disabled = false } = options
  const { defaultStatus = 'idle', defaultError = '' } = options
  const [seen, setSeen] = useState(value)
  const [edit, setEdit] = useState<Edit<Value>>({
    base: value,
    draft: value,
    status: defaultStatus,
    error: defaultError,
  })
  const { base, draft, status, error } = edit
  const latestSave = useRef<{ readonly value: Value }>(undefined)
  const kept = useSyncExternalStore(subscribeDrafts, () => (place === undefined ? '' : getDraft(place)))

  /** Whether this is what the kept text was to replace: another value is somebody else's. */
  const isReplaced = (saved: Value) => place !== undefined && Object.is(getRemembered(baseKey(place)), saved)

  if (!Object.is(value, seen)) {
    setSeen(value)
    const next = heard(edit, value)
    // A value may come later than its field.
    setEdit(next.status === 'overtaken' && isReplaced(value) ? { ...next, ...UNSAVED } : next)
  } else if (place !== undefined && kept && (status === 'idle' || status === 'saved') && !Object.is(kept, base)) {
    // It was written earlier, or couldn't be saved after its field had gone.
    // Only texts are kept.
    setEdit({ base, draft: kept as Value, ...(isReplaced(base) ? UNSAVED : OVERTAKEN) })
  }

  const keep = (next: Value) => {
    if (place === undefined) return
    const isUnsaved = !Object.is(next, base)
    if (status !== 'overtaken' || !isUnsaved) remember(baseKey(place), isUnsaved ? String(base) : '')
    setDraft(place, isUnsaved ? String(next) : '')
  }
  const revert = () => {
    setEdit(unchanged(base, status === 'saved' ? status : 'idle'))
    keep(base)
  }
  useEffect(() => {
    if (place === undefined || !Object.is(getDraft(place), value)) return
    setDraft(place, '') // only the answer was lost
    forgetBase(place)
  }, [place, value])

  /** Saves a value. What was typed for it comes back after a failure. */
  const store = async (next: Value, typedValue?: Value) => {
    const isUnderWay = latestSave.current !== undefined && Object.is(latestSave.current.value, next)
    if (status === 'saving' || isUnderWay || disabled) return
    if (Object.is(next, base)) return revert()
    const save = { value: next }
    latestSave.current = save
    const id = randomId()
    setEdit({ base, draft: next, status: 'saving', error: '' })
    if (place !== undefined && typedValue !== undefined) sendText(id, place, String(typedValue), true)
    const isLatest = () => latestSave.current === save
    try {
      await onSave(next, id, base)
      endText(id)
      if (place !== undefined) forgetBase(place)
      if (isLatest()) setEdit(current => (current.status === 'saving' ? unchanged(next, 'saved') : current))
    } catch (failure) {
      returnText(id)
      const reason = failureMessage(failure, COULD_NOT_SAVE)
      if (isLatest()) setEdit(current => refused(current, next, typedValue, reason, isOvertaken(failure)))
    }
    if (isLatest()) latestSave.current = undefined
  }
  const saveDraft = (given = draft) => {
    if (error && status !== 'error') return
    const next = tidy(given)
    if (required && next === '') return revert()
    void store(next, given)
  }

  return {
    ...edit,
    required,
    edit(next: Value, problem = '') {
      if (place !== undefined) noteWriting(place)
      setEdit(current => typed(current, next, problem))
      keep(next)
    },
    /** Saves what was typed, unless it would replace somebody else's unseen. It isn't lost when that fails. */
    saveDraft(given = draft) {
      if (status !== 'overtaken') saveDraft(given)
    },
    /** Saves what was typed in the place of somebody else's. */
    saveOver: () => saveDraft(),
    /** Saves what was picked. */
    save: (next: Value) => void store(next),
    /** False when there is nothing to take back. */
    revert: (): boolean => {
      if (Object.is(draft, base) && status !== 'error') return false
      revert()
      return true
    },
  }
}

const UNSAVED = { status: 'error', error: UNSAVED_TEXT } as const
const OVERTAKEN = { status: 'overtaken', error: '' } as const

/** Where it is kept what a kept text was to replace. */
const baseKey = (place: TextPlace) => `${place.slice(place.indexOf('/') + 1)}:over`

/** Once nothing is kept that would replace it. */
function forgetBase(place: TextPlace) {
  if (!getDraft(place)) remember(baseKey(place), '')
}

const trimmed = <Value>(value: Value): Value => (typeof value === 'string' ? (value.trim() as typeof value) : value)
