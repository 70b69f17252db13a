import { createRovingFocus } from '#kit/behaviours/roving-focus.ts'
import { anyArrowStep } from '#kit/behaviours/roving-keys.ts'
import type { RovingPart } from '#kit/behaviours/roving-options.ts'
import { stepIndex } from '#kit/behaviours/list-steps.ts'
import { isDisabled, isLocked } from '#kit/collections/list-parts/field-state.ts'
import type { ComponentContext } from '#kit/core/declaring/declaration.ts'
import { deriveFromOptions } from '#kit/core/declaring/derive.ts'
import { dispatchInputEvents, implicitSubmit } from '#kit/core/input/form-events.ts'
import type { ChangeCause } from '#kit/core/state/change-source.ts'
import { createChange } from '#kit/core/state/change.ts'
import { queueFlush } from '#kit/core/state/flush-queue.ts'
import type { RadioLikeOptions, RadioLikeState } from './radio-state.ts'

/** One choice out of several. The slots bear other names in each component. */
export function createRadioApi(
  context: ComponentContext<RadioLikeOptions, RadioLikeState>,
  slots: { readonly group: string; readonly item: string } = { group: 'group', item: 'root' },
) {
  const { id, store } = context
  const change = createChange(context)
  const itemProps = (value: string): { readonly disabled?: boolean } => context.props(slots.item, value)
  const isItemDisabled = ({ props }: RovingPart) => props.disabled === true || isDisabled(store.get())
  const isChecked = ({ key }: RovingPart) => key === store.get().value

  const roving = createRovingFocus<'stop', RovingPart, RadioLikeState>(context, {
    key: 'stop',
    remember: false,
    disabled: isItemDisabled,
    focusable: part => !isItemDisabled(part),
    preferred: isChecked,
    claims: (state, part) => !isItemDisabled(part) && (state.value === null || state.value === part.key),
    move: (event, { from, items, rtl }) => {
      const step = event.shiftKey ? undefined : anyArrowStep(event.key, rtl)
      const { loop = true } = context.options()
      return step && items[stepIndex(items.indexOf(from), step, items.length, loop)]?.key
    },
  })

  /** The indicators that leave when another value is chosen. */
  const exitingAfter = (previous: string | null, next: string | null) => {
    const { exiting } = store.get()
    const leaves = previous !== null && !exiting.includes(previous) && context.element('indicator', previous)
    return (leaves ? [...exiting, previous] : exiting).filter(value => value !== next)
  }
  let last = store.get().value
  let isChanged = false
  // In the same step, or the page would take the indicator away at once.
  deriveFromOptions(context, ['exiting', 'stop'], ({ value }, state) => {
    if (value === undefined || value === state.value) return undefined
    const stop = roving.stopFor(({ key }) => key === value) ?? state.stop
    return { exiting: exitingAfter(state.value, value), stop }
  })
  store.subscribe(() => {
    const { value } = store.get()
    if (value === last) return
    const exiting = exitingAfter(last, value)
    last = value
    isChanged = true
    store.set({ exiting })
  })

  /** False when the group or the one that is asked for can't be changed, or the page refuses. */
  const setValue = (value: string | null, { reason = 'imperative', event }: ChangeCause = {}): boolean => {
    if (isLocked(store.get()) || (value !== null && itemProps(value).disabled)) return false
    if (!change('value', value, { reason, event })) return false
    const { value: checked } = store.get()
    const input = checked === null ? undefined : context.element('input', checked)
    if (input) dispatchInputEvents(input)
    return true
  }
  const form = (): HTMLFormElement | null => {
    const input = context.element('input')
    return input instanceof HTMLInputElement ? input.form : null
  }

  let isResetting = false
  const reset = () => {
    const { value, defaultValue } = context.options()
    if (isResetting || (value !== undefined && defaultValue === undefined)) return
    // Each hidden input tells of the same reset.
    isResetting = true
    queueFlush(() => {
      isResetting = false
    })
    change('value', store.get().initial, { reason: 'reset' })
  }

  return {
    id,
    getValue: () => store.get().value,
    /** Whether another one was ever chosen since the group is there. */
    isChanged: () => isChanged,
    setValue,
    focus: () => roving.focus(),
    form,
    internal: {
      check: setValue,
      reset,
      setFormDisabled: (formDisabled: boolean) => store.set({ formDisabled }),
      finishExit: (value: string) => store.set({ exiting: store.get().exiting.filter(other => other !== value) }),
      roving,
      group: () => context.element(slots.group),
      radio: (value: string) => context.element(slots.item, value),
      itemProps,
      onKeyDown: (event: KeyboardEvent, radio: HTMLElement) => {
        if (event.altKey || event.ctrlKey || event.metaKey) return
        if (event.key === 'Enter') {
          event.preventDefault()
          const owner = form()
          if (owner && !event.repeat) implicitSubmit(owner)
        } else if (event.key === ' ') {
          if (radio.localName !== 'button') event.preventDefault()
        } else {
          const moved = roving.keydown(event, radio)
          if (moved && moved.key !== moved.from) setValue(moved.key, { reason: 'list-navigation', event })
        }
      },
    },
  }
}
export type RadioApi = ReturnType<typeof createRadioApi>
