import type { Store } from '#kit/core/state/store.ts'
import { deepEqualValues } from '#kit/core/state/equality.ts'
import { queueFlush } from '#kit/core/state/flush-queue.ts'
import { type FormField, onFormReset } from '#kit/core/input/form-reset.ts'
import type { FieldState } from './field-control-attributes.ts'
import { nearestFieldRoot } from './field-roots.ts'

const FLAGS = [
  'valueMissing',
  'typeMismatch',
  'patternMismatch',
  'tooLong',
  'tooShort',
  'rangeUnderflow',
  'rangeOverflow',
  'stepMismatch',
  'badInput',
  'customError',
] as const satisfies readonly (keyof ValidityState)[]

export const VALID: FieldState['validity'] = { valid: true, flags: [], message: '' }

type Reveal = {
  /** Called before the field shows what is wrong with its controls. */
  readonly onReveal: () => void
  /** Whether the page shows the error itself. */
  readonly showsError: () => boolean
}

/** Follows the browser's own checks of a field's controls, and shows them once the browser refuses to submit. */
export function watchValidity(root: HTMLElement, store: Store<FieldState>, { onReveal, showsError }: Reveal) {
  const validate = (revealed = store.get().revealed) => {
    const controls = controlsOf(root)
    const invalid = controls.find(control => control.willValidate && !control.validity.valid)
    const found = invalid ? validityOf(invalid) : VALID
    const { validity } = store.get()
    store.set({
      revealed,
      required: controls.some(control => control.matches('[required], [aria-required="true"]')),
      validity: deepEqualValues(found, validity) ? validity : found,
    })
  }
  const validateSoon = () => validate()
  const queueValidation = () => queueFlush(validateSoon)

  const onInvalid = (event: Event) => {
    onReveal()
    validate(true)
    const { target } = event
    if (!(target instanceof HTMLElement)) return
    const place = ('form' in target && target.form instanceof HTMLFormElement && target.form) || root.ownerDocument
    const isFirst = !focusedIn.has(place)
    if (isFirst && !showsError()) return
    // No bubble of the browser's: the page shows this error, or the person is at an earlier one.
    event.preventDefault()
    if (isFirst) focusFirst(target, place)
  }

  const listening = new AbortController()
  const { signal } = listening
  root.addEventListener('invalid', onInvalid, { capture: true, signal })
  root.addEventListener('input', queueValidation, { signal })
  root.addEventListener('change', queueValidation, { signal })
  const stopResets = onFormReset(
    {
      ownerDocument: root.ownerDocument,
      get form() {
        return controlsOf(root)[0]?.form ?? root.closest('form')
      },
    },
    () => validate(false),
  )
  queueValidation()
  return {
    queueValidation,
    stop: () => {
      listening.abort()
      stopResets()
    },
  }
}

const controlsOf = (root: HTMLElement): readonly FormField[] =>
  [...root.querySelectorAll<FormField>('input, select, textarea')].filter(
    control => control.type !== 'hidden' && nearestFieldRoot(control) === root,
  )

const validityOf = ({ validity, validationMessage }: FormField): FieldState['validity'] => ({
  valid: false,
  flags: FLAGS.filter(flag => validity[flag]),
  message: validationMessage,
})

/** Forms in which an invalid control got the focus in this task: the browser reports all of them at once. */
const focusedIn = new Set<Node>()

function focusFirst(control: HTMLElement, place: Node) {
  control.focus()
  focusedIn.add(place)
  setTimeout(() => focusedIn.delete(place))
}
