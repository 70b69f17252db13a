import type { ComponentContext, OptionValues } from '#kit/core/declaring/declaration.ts'
import { deriveFromOptions } from '#kit/core/declaring/derive.ts'
import { type ChangeCause, eventSource, withSource } from '#kit/core/state/change-source.ts'
import { changeDetails, createChange } from '#kit/core/state/change.ts'
import type { ToggleOptions, ToggleState } from './toggle.ts'

type Given = OptionValues<ToggleOptions>

export const isToggleDisabled = (state: ToggleState) => state.disabled || state.groupDisabled || state.formDisabled

export function createToggleApi(context: ComponentContext<ToggleOptions, ToggleState>) {
  const { id, store } = context
  const change = createChange(context)
  deriveFromOptions(context, AROUND, (_derived, _state, options) => stateAround(options, id))

  const isPressed = () => store.get().pressed
  const value = () => valueOf(context.options(), id)
  const ask = (pressed: boolean, { reason = 'imperative', event }: ChangeCause): boolean => {
    const source = eventSource(reason, event)
    const details = changeDetails({ reason, event }, source)
    withSource(source, () => context.options().onPressedChange?.(pressed, details))
    return !details.canceled
  }
  const setPressed = (pressed: boolean, cause: ChangeCause = {}): boolean => {
    if (isToggleDisabled(store.get())) return false
    const { group } = context.options()
    const { reason = 'imperative', event } = cause
    if (!group) return change('pressed', pressed, { reason, event })
    const { allows, press } = group.internal
    if (!allows(value(), pressed) || !ask(pressed, cause)) return false
    return press(value(), pressed, { reason: reason === 'press' ? 'item-press' : reason, event })
  }

  /** Makes the toggle one of the group or the toolbar around it. */
  const join = (element: HTMLElement): (() => void) | undefined => {
    const { group } = context.options()
    const scope = scopeOf(context.options())
    if (!scope) return undefined
    const disabled = () => isToggleDisabled(store.get())
    const follow = () => store.set(stateAround(context.options(), id) ?? {})
    let wasDisabled = disabled()
    const checkDisabled = () => {
      if (disabled() === wasDisabled) return
      wasDisabled = !wasDisabled
      scope.queueCheck()
    }
    const ends = [
      group?.internal.register({ key: id, el: element, value, disabled, ask }),
      scope.bind(element, { key: id, props: { disabled, preferred: () => group?.isPressed(value()) ?? false } }),
      scope.follow(id, follow),
      group?.internal.inToolbar ? group.internal.subscribe(follow) : undefined,
      store.subscribe(checkDisabled),
    ]
    follow()
    return () => ends.forEach(end => end?.())
  }

  return {
    isPressed,
    /** False when the toggle is disabled, or the page or the group refuses. */
    setPressed,
    toggle: (cause?: ChangeCause) => setPressed(!isPressed(), cause),
    focus: () => context.element('root')?.focus(),
    internal: {
      join,
      keydown: (event: KeyboardEvent, element: HTMLElement) => scopeOf(context.options())?.keydown(event, element),
    },
  }
}

const AROUND = ['pressed', 'roving', 'focusableWhenDisabled', 'orientation', 'groupDisabled', 'tabStop'] as const

/** What a toggle takes from the group or the toolbar that it stands in. */
export function stateAround(options: Given, id: string): Partial<ToggleState> | undefined {
  const { group } = options
  const scope = scopeOf(options)
  if (!scope) return undefined
  const { disabled, orientation } = group?.internal ?? scope
  const pressed = group?.isPressed(valueOf(options, id))
  const item = { key: id, props: { disabled: () => options.disabled ?? false, preferred: () => pressed ?? false } }
  return {
    roving: true,
    focusableWhenDisabled: true,
    orientation,
    groupDisabled: disabled,
    tabStop: scope.stop === null ? scope.claim(item) : scope.stop === id,
    ...(group && { pressed }),
  }
}

const scopeOf = ({ group, toolbar }: Given) => group?.internal.scope ?? toolbar
const valueOf = ({ value }: Given, id: string) => value ?? id
