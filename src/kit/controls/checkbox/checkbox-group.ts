import type { ComponentContext, OptionValues } from '#kit/core/declaring/declaration.ts'
import { isLocked } from '#kit/collections/list-parts/field-state.ts'
import type { ChangeRequest } from '#kit/core/state/change.ts'
import type { CheckboxOptions, CheckboxState, Checked } from './checkbox.ts'

/** Checkboxes with one that stands for all of them; the page keeps who is checked. */
export type CheckboxGroup = {
  readonly checked: (value: string) => boolean
  readonly parentChecked: () => Checked
  readonly allEnabledChecked: () => boolean
  readonly setChild: (value: string, checked: boolean, request: ChangeRequest) => boolean
  readonly setAll: (checked: boolean, request: ChangeRequest) => boolean
  /** The ids of the children's elements. */
  readonly childIds: () => readonly string[]
  readonly register: (value: string, element: HTMLElement, isBlocked: () => boolean) => () => void
  readonly subscribe: (listener: () => void) => () => void
  readonly name?: string
  readonly disabled?: boolean
  readonly readOnly?: boolean
  readonly form?: string
  readonly formOwner: () => HTMLFormElement | null
  readonly internal: {
    readonly parentCheckedIn: (values: readonly string[]) => Checked
    readonly refreshChildren: () => void
  }
}

type Options = OptionValues<CheckboxOptions>

/** What a checkbox takes from its group in place of its own options. */
export function checkboxGroupMembership(options: Options) {
  const group = options.group?.()
  if (!group) return undefined
  return {
    checked: checkedIn(group, options),
    name: options.parent ? undefined : (options.name ?? group.name),
    disabled: options.disabled || group.disabled || false,
    readOnly: options.readOnly || group.readOnly || false,
    form: options.form ?? group.form,
  }
}

function checkedIn(group: CheckboxGroup, { parent, groupValue, value = 'on' }: Options): Checked {
  if (parent) return groupValue ? group.internal.parentCheckedIn(groupValue) : group.parentChecked()
  return groupValue ? groupValue.includes(value) : group.checked(value)
}

/** Asks the group for a change, and gives what it made of it; nothing when it refuses. */
export function changeInGroup(
  group: CheckboxGroup,
  { parent, value = 'on' }: Options,
  checked: Checked,
  { reason, event }: ChangeRequest,
): Checked | undefined {
  const request = { reason: reason === 'press' ? 'item-press' : reason, event } as const
  const isOn = checked === true
  if (!parent) return group.setChild(value, isOn, request) ? group.checked(value) : undefined
  // Some may be disabled and off: then the others being on is all there is.
  return group.setAll(isOn && !group.allEnabledChecked(), request) ? group.parentChecked() : undefined
}

/** Keeps the checkbox in step with its group, and makes the group know it. */
export function joinGroup(
  context: ComponentContext<CheckboxOptions, CheckboxState>,
  element: HTMLElement,
): (() => void) | undefined {
  const { store } = context
  const group = context.options().group?.()
  if (!group) return undefined
  const isChild = !context.options().parent
  const isBlocked = () => isLocked(store.get())
  let registered: { readonly value: string; readonly isBlocked: boolean; readonly leave: () => void } | undefined

  const follow = () => {
    const { parent, groupValue: _, ...options } = context.options()
    const ids = parent ? group.childIds().join(' ') : ''
    store.set({ ...checkboxGroupMembership({ ...options, parent }), controls: ids || undefined }, true)
  }
  const register = () => {
    const { value } = store.get()
    if (registered?.value === value) {
      if (registered.isBlocked === isBlocked()) return
      registered = { ...registered, isBlocked: isBlocked() }
      return group.internal.refreshChildren()
    }
    registered?.leave()
    registered = { value, isBlocked: isBlocked(), leave: group.register(value, element, isBlocked) }
  }

  const ends = [group.subscribe(follow)]
  if (isChild) {
    register()
    ends.push(store.subscribe(register), () => registered?.leave())
  }
  follow()
  return () => ends.forEach(end => end())
}
