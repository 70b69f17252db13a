import { fieldOptions, type FieldState, isLocked, syncField } from '#kit/collections/list-parts/field-state.ts'
import type { ComponentContext, OptionKinds, OptionValues } from '#kit/core/declaring/declaration.ts'
import { dispatchInputEvents } from '#kit/core/input/form-events.ts'
import type { ChangeCause } from '#kit/core/state/change-source.ts'
import type { ChangeRequest } from '#kit/core/state/change.ts'

/** What a checkbox or a switch takes as a form control. */
export const checkableOptions = { ...fieldOptions, value: 'string', controller: 'value' } as const

export type CheckedState<Mixed extends string = never> = FieldState & {
  checked: boolean | Mixed
  /** What a form reset goes back to. */
  initial: boolean | Mixed
  /** What the form submits when it is checked. */
  value: string
}

export const syncCheckable = (options: OptionValues<typeof checkableOptions>) => ({
  ...syncField(options),
  value: options.value ?? 'on',
})

/** Lets somebody else decide who is checked. */
export type CheckedOwner<Checked> = {
  /** Gives nothing while the control stands alone. */
  readonly write: () => ((checked: Checked, request: ChangeRequest) => boolean) | undefined
  readonly form: () => HTMLFormElement | null
}

export function createCheckedApi<Mixed extends string = never>(
  context: ComponentContext<OptionKinds, CheckedState<Mixed>>,
  change: (key: 'checked', checked: boolean | Mixed, request: ChangeRequest) => boolean,
  owner?: CheckedOwner<boolean | Mixed>,
) {
  const { store } = context
  const input = () => context.element('input')

  /** False when it is disabled or read-only, or the page refuses. */
  const setChecked = (checked: boolean | Mixed, { reason = 'imperative', event }: ChangeCause = {}): boolean => {
    if (isLocked(store.get())) return false
    const request = { reason, event }
    const write = owner?.write()
    if (!(write ? write(checked, request) : change('checked', checked, request))) return false
    const field = input()
    if (field) dispatchInputEvents(field)
    return true
  }
  return {
    getChecked: () => store.get().checked,
    setChecked,
    /** A mixed one turns on. */
    toggle: (cause?: ChangeCause) => setChecked(store.get().checked !== true, cause),
    focus: () => context.element('root')?.focus(),
    form: (): HTMLFormElement | null => {
      const field = input()
      return (field instanceof HTMLInputElement && field.form) || (owner?.form() ?? null)
    },
    internal: {
      root: () => context.element('root'),
      reset: () => {
        const { checked, defaultChecked }: { checked?: unknown; defaultChecked?: unknown } = context.options()
        if (owner?.write() || (checked !== undefined && defaultChecked === undefined)) return
        change('checked', store.get().initial, { reason: 'reset' })
      },
    },
  }
}
export type CheckedApi = ReturnType<typeof createCheckedApi>
