import type { ComponentContext } from '#kit/core/declaring/declaration.ts'
import { createOrderedRegistry } from '#kit/core/parts/ordered-registry.ts'
import { type ChangeCause, isAgentSource } from '#kit/core/state/change-source.ts'
import { createChange } from '#kit/core/state/change.ts'
import { createRovingScope, type RovingScope } from './roving-scope.ts'
import type { ToggleGroupOptions, ToggleGroupState } from './toggle-group.ts'

/** A toggle as its group knows it. */
export type GroupedToggle = {
  /** The id of its instance. */
  readonly key: string
  readonly el: HTMLElement
  readonly value: () => string
  readonly disabled: () => boolean
  /** Asks the page whether the toggle may change. */
  readonly ask: (pressed: boolean, cause: ChangeCause) => boolean
}

export const isGroupDisabled = (state: ToggleGroupState) => state.disabled || state.formDisabled || state.scopeDisabled

export type ToggleGroupApi = ReturnType<typeof createToggleGroupApi>

export function createToggleGroupApi(context: ComponentContext<ToggleGroupOptions, ToggleGroupState>) {
  const { store } = context
  const change = createChange(context)
  const toggles = createOrderedRegistry<GroupedToggle>()
  const { roving, scope: ownScope } = createRovingScope<ToggleGroupState>(context, {
    loop: () => context.options().loop ?? true,
    isDisabled: isGroupDisabled,
    claims: (state, { props }) =>
      isGroupDisabled(state) || (!props.disabled() && (state.value.length === 0 || !!props.preferred?.())),
  })

  const toolbar = () => context.options().toolbar
  const toggleOf = (value: string) => toggles.list().find(toggle => toggle.value() === value)
  const isPressed = (value: string) => store.get().value.includes(value)
  const sorted = (values: readonly string[]) => {
    const order = toggles.list().map(toggle => toggle.value())
    const rank = (value: string) => (order.includes(value) ? order.indexOf(value) : order.length)
    return values.toSorted((a, b) => rank(a) - rank(b))
  }
  const changeValue = (value: readonly string[], { reason = 'imperative', event }: ChangeCause) =>
    change('value', value, { reason, event })

  const allows = (value: string, pressed: boolean): boolean => {
    const state = store.get()
    if (isGroupDisabled(state) || toggleOf(value)?.disabled() || isPressed(value) === pressed) return false
    return pressed || state.multiple || state.deselectable
  }
  const valueAfter = (value: string, pressed: boolean): readonly string[] => {
    if (!store.get().multiple) return pressed ? [value] : []
    const others = store.get().value.filter(other => other !== value)
    return pressed ? sorted([...others, value]) : others
  }
  const press = (value: string, pressed: boolean, cause: ChangeCause = {}): boolean =>
    allows(value, pressed) && changeValue(valueAfter(value, pressed), cause)

  /** A person presses a toggle, which asks the page itself; an agent changes the group, past the toggles. */
  const isRefused = (next: readonly string[], { reason, event }: ChangeCause): boolean => {
    if (!isAgentSource()) return false
    const changing = toggles.list().filter(toggle => isPressed(toggle.value()) !== next.includes(toggle.value()))
    const cause = { reason: reason === 'item-press' ? 'press' : 'imperative', event } as const
    return changing.some(toggle => !toggle.ask(next.includes(toggle.value()), cause))
  }

  const setValue = (values: readonly string[], cause: ChangeCause = {}): boolean => {
    const next = store.get().multiple ? sorted([...new Set(values)]) : values.slice(0, 1)
    return !isRefused(next, cause) && changeValue(next, cause)
  }
  const toggle = (value: string, cause: ChangeCause = {}): boolean => {
    const pressed = !isPressed(value)
    if (pressed && toggles.size() > 0 && !toggleOf(value)) return false
    return allows(value, pressed) && !isRefused(valueAfter(value, pressed), cause) && press(value, pressed, cause)
  }

  return {
    getValue: () => store.get().value,
    setValue,
    isPressed,
    toggle,
    /** Focuses the toggle of the value, or the one that Tab would reach. */
    focus: (value?: string) => {
      const given = value === undefined ? undefined : toggleOf(value)
      if (given) given.el.focus()
      else if (value === undefined && !toolbar()) roving.focus()
      else if (value === undefined) toggles.list()[0]?.el.focus()
    },
    internal: {
      allows,
      press,
      get disabled() {
        return isGroupDisabled(store.get())
      },
      get orientation() {
        return store.get().orientation
      },
      subscribe: (listener: () => void) => store.subscribe(listener),
      /** Where the toggles share a tab stop. */
      get scope(): RovingScope {
        return toolbar() ?? ownScope
      },
      get inToolbar() {
        return toolbar() !== undefined
      },
      items: () =>
        toggles.list().map(({ el, value, disabled }) => ({ value: value(), element: el, disabled: disabled() })),
      register: toggles.add,
      /** Takes on whether the toolbar around the group is disabled, and tells it when the tab stop may move. */
      followToolbar: () => {
        const around = toolbar()
        if (!around) return undefined
        const ends = [
          around.follow(context.id, () => store.set({ scopeDisabled: around.disabled })),
          store.subscribe(around.queueCheck),
        ]
        return () => ends.forEach(end => end())
      },
    },
  }
}
