import { addToListKey, batchSet } from '#kit/behaviours/batch-set.ts'
import type { ComponentContext } from '#kit/core/declaring/declaration.ts'
import { watchFormDisabled } from '#kit/core/input/fieldset-disabled.ts'
import { queueFlush } from '#kit/core/state/flush-queue.ts'
import { nativeControl, pressLabelOf, unfocusableControl } from '#kit/text-entry/label-target.ts'
import { adoptFieldControl, noteControl } from './adopt-field-control.ts'
import { type FieldState, fieldStatus, isFieldInvalid, isValidityShown } from './field-control-attributes.ts'
import { createErrorAnnouncer, createErrorIds } from './field-errors.ts'
import { nearestFieldRoot, registerFieldRoot } from './field-roots.ts'
import { watchValidity } from './field-validity.ts'
import { findFieldControl } from './find-field-control.ts'
import { descriptionId } from './part-ids.ts'

export const fieldOptions = { name: 'string', disabled: 'boolean', invalid: 'boolean' } as const

/** What may make another element the control, or change what it must hold. */
const WATCHED = ['role', 'data-slot', 'required', 'aria-required', 'disabled', 'pattern']

export function createFieldApi(context: ComponentContext<typeof fieldOptions, FieldState>) {
  const { id, store } = context
  const errors = createErrorIds(context)
  const announcer = createErrorAnnouncer()

  const hasControlPart = () => context.element('control') !== undefined
  const control = (): HTMLElement | undefined => {
    const root = context.element('root')
    return context.element('control') ?? (root && findFieldControl(root, found => nearestFieldRoot(found) === root))
  }

  const bindRoot = (root: HTMLElement) => {
    const unregister = registerFieldRoot(root)
    announcer.hush()
    const validity = watchValidity(root, store, { onReveal: announcer.hush, showsError: errors.shows })
    const adoption = adoptFieldControl(id, store, control)
    const adopt = () => (hasControlPart() ? adoption.release() : adoption.update())
    const observer = new MutationObserver(() => {
      adopt()
      validity.queueValidation()
    })
    observer.observe(root, { childList: true, subtree: true, attributeFilter: WATCHED })
    const unsubscribe = store.subscribe((_live, _quiet, changed) => {
      if (changed.includes('external')) validity.queueValidation()
      queueFlush(adopt)
    })

    const listening = new AbortController()
    const { signal } = listening
    root.addEventListener('focusin', () => store.set({ focused: true }), { signal })
    root.addEventListener(
      'focusout',
      ({ relatedTarget }) => {
        if (!(relatedTarget instanceof Node && root.contains(relatedTarget))) store.set({ focused: false })
      },
      { signal },
    )
    // Together with the ids of the parts, which come at the end of the turn too.
    batchSet(store, partial => Object.assign(partial, { bound: true, focused: root.matches(':focus-within') }))
    queueFlush(adopt)
    const stopFieldset = watchFormDisabled(root, store)
    return () => {
      listening.abort()
      unsubscribe()
      observer.disconnect()
      adoption.release()
      validity.stop()
      stopFieldset()
      unregister()
    }
  }

  return {
    id,
    shown: () => isValidityShown(store.get()),
    disabled: () => fieldStatus(store.get()).disabled,
    invalid: () => isFieldInvalid(store.get()),
    control,
    /** Does what a press of the label does, where the browser doesn't. */
    activate: (event: Event, label: HTMLElement) => {
      const native = nativeControl(label)
      if (native && native !== unfocusableControl(label)) return
      if (!fieldStatus(store.get()).disabled) pressLabelOf(control(), event, label)
    },
    internal: {
      errorId: errors.errorId,
      holdError: errors.holdError,
      descriptionId: (key: string) => descriptionId(id, context.parts(), key),
      register: (list: 'labels' | 'descriptions' | 'errors', partId: string) => addToListKey(store, list, partId),
      announce: announcer.announce,
      bindRoot,
      adopt: (element: HTMLElement) => noteControl(store, element),
    },
  }
}
