import { shortcutAriaKeys } from '#kit/behaviours/shortcut-keys.ts'
import type { Attributes, AttrView } from '#kit/core/parts/part.ts'
import { disabledTriggerAttrs, popupTriggerAttrs } from '#kit/overlays/popup/popup-attributes.ts'
import type { MenuApi } from './menu-internal.ts'
import type { MenuState, TriggerKind } from './menu-state.ts'

export type MenuTriggerProps = {
  readonly disabled?: boolean
  readonly focusableWhenDisabled?: boolean
  readonly payload?: unknown
  readonly shortcut?: string
}
type TriggerView = AttrView<MenuTriggerProps, MenuApi>

export function triggerAttrs(state: MenuState, view: TriggerView): Attributes {
  const { id, key, props } = view
  if (state.nested) {
    return {
      ...popupTriggerAttrs({ ...state, trigger: null }, id, 'menu', key, key),
      // A menu stands where it is written: that may be in a form.
      type: 'button',
      tabindex: '-1',
      ...disabledItemAttrs(props.disabled),
    }
  }
  const attributes = {
    ...popupTriggerAttrs(state, id, 'menu', key, state.triggers[0]),
    'aria-keyshortcuts': props.shortcut ? shortcutAriaKeys(props.shortcut, state.apple) : null,
  }
  const disabled = isTriggerDisabled(state, props)
  if (!state.barred) return { ...attributes, ...elementAttrs(state.triggerElements[key], { ...props, disabled }) }
  const isStop = state.barStop ?? view.api.internal.bar?.isStop(id, !disabled)
  return { ...attributes, type: 'button', tabindex: isStop ? '0' : '-1', ...disabledItemAttrs(disabled) }
}

export const isTriggerDisabled = ({ barDisabled }: MenuState, { disabled = false }: MenuTriggerProps): boolean =>
  disabled || barDisabled

/** Items stay reachable while they are disabled. */
export const disabledItemAttrs = (disabled: boolean | undefined): Attributes => ({
  'aria-disabled': disabled ? 'true' : null,
  'data-disabled': disabled ? '' : null,
})

function elementAttrs(kind: TriggerKind | undefined, props: MenuTriggerProps): Attributes {
  if (!kind) return { type: 'button', ...disabledTriggerAttrs(props) }
  const isReachable = !props.disabled || props.focusableWhenDisabled
  return { tabindex: isReachable ? (kind === 'other' ? '0' : null) : '-1', ...disabledItemAttrs(props.disabled) }
}
