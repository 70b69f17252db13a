import { openAttrs } from '#kit/behaviours/state-attributes.ts'
import type { Attributes } from '#kit/core/parts/part.ts'
import type { PopupState } from './popup-state.ts'

/** Whether the popup is the trigger's, at least as long as it is nobody else's. */
export const ownsPopup = ({ trigger }: Pick<PopupState, 'trigger'>, key: string): boolean =>
  trigger === null || trigger === key

/** What ties a trigger to its popup. Until a trigger owns the popup, the first one has the id that others refer to. */
export function popupTriggerAttrs(
  state: PopupState,
  id: string,
  haspopup: string | null,
  key: string,
  firstKey: string | undefined,
): Attributes {
  const isOwner = ownsPopup(state, key)
  const isOpen = state.open && isOwner
  return {
    id: (state.trigger ?? firstKey ?? key) === key ? `${id}-trigger` : null,
    'aria-haspopup': haspopup,
    'aria-expanded': String(isOpen),
    'aria-controls': isOwner && state.mounted ? `${id}-content` : null,
    ...openAttrs(isOpen),
  }
}

type TriggerProps = { readonly disabled?: boolean; readonly focusableWhenDisabled?: boolean }

export const disabledTriggerAttrs = ({ disabled, focusableWhenDisabled }: TriggerProps): Attributes => ({
  disabled: disabled && !focusableWhenDisabled ? '' : null,
  'aria-disabled': disabled && focusableWhenDisabled ? 'true' : null,
  'data-disabled': disabled ? '' : null,
})

export const popupContentAttrs = (state: Pick<PopupState, 'open' | 'mounted'>, id: string): Attributes => ({
  id: `${id}-content`,
  tabindex: '-1',
  hidden: state.mounted ? null : '',
  ...openAttrs(state.open),
})

/** What names and describes a popup that has a trigger. */
export function popupNameAttrs(
  state: PopupState & { named: boolean },
  id: string,
  trigger: HTMLElement | undefined,
): Attributes {
  return {
    'aria-labelledby': state.titled ? `${id}-title` : state.named ? null : triggerNameId(id, trigger),
    'aria-describedby': state.described ? `${id}-description` : null,
  }
}

/** What holds the trigger's name: for a trigger that another element names, such as its tooltip, only that has it. */
export const triggerNameId = (id: string, trigger: HTMLElement | undefined): string =>
  trigger?.getAttribute('aria-labelledby') ?? `${id}-trigger`
