import { holdFlag } from '#kit/behaviours/batch-set.ts'
import { isOwnEvent } from '#kit/behaviours/own-parts.ts'
import { registerPopupElement } from '#kit/behaviours/popup-elements.ts'
import { openAttrs } from '#kit/behaviours/state-attributes.ts'
import { kind, type SlotSpec } from '#kit/core/declaring/declaration.ts'
import type { Align, Side } from '../placement/compute-placement.ts'
import { bindPopupContent } from './bind-popup-content.ts'
import type { PopupApi } from './create-popup.ts'
import { popupContentAttrs } from './popup-attributes.ts'
import type { PopupState } from './popup-state.ts'
import type { InitialFocusChoice } from './press-trigger.ts'
import type { FinalFocus } from './focus/return-focus.ts'

/** What the page may say about where a popup is placed and rendered. */
export const placementProps = {
  side: kind<Side>('string'),
  align: kind<Align>('string'),
  sideOffset: 'number',
  alignOffset: 'number',
  collisionPadding: 'number',
  arrowPadding: 'number',
  anchor: kind<string | HTMLElement | null>('value'),
  container: kind<HTMLElement | null>('value'),
} as const

/** What it may say about focus, and about how long the content stays. */
export const focusProps = {
  initialFocus: kind<InitialFocusChoice>('value'),
  finalFocus: kind<FinalFocus>('value'),
  keepMounted: 'boolean',
  inline: 'boolean',
} as const

type ContentProps = typeof placementProps & Pick<typeof focusProps, 'keepMounted'>

export const popupContentSlot = {
  present: (state, { props }) => state.mounted || props.keepMounted === true,
  attrs: (state, { id }) => popupContentAttrs(state, id),
  on: {
    keydown: (event, { el, api }) => {
      if (el && isOwnEvent(el, event)) api.internal.popup.keydown(event)
    },
    pointerenter: (_, { api }) => api.internal.hover?.enterContent(),
    pointerleave: (event, { api }) => api.internal.hover?.leaveContent(event),
  },
  // Shortcuts inside must not work before the popup has ever been opened.
  asleep: registerPopupElement,
  bind: (element, part) => bindPopupContent(element, part.api.internal, part),
} satisfies SlotSpec<PopupState, PopupApi, ContentProps>

export const titleSlot = {
  attrs: (_, { id }) => ({ id: `${id}-title` }),
  bind: (_, { store }) => holdFlag(store, 'titled'),
} satisfies SlotSpec<PopupState, PopupApi>

export const descriptionSlot = {
  attrs: (_, { id }) => ({ id: `${id}-description` }),
  bind: (_, { store }) => holdFlag(store, 'described'),
} satisfies SlotSpec<PopupState, PopupApi>

export const arrowSlot = {
  attrs: state => ({ 'aria-hidden': 'true', ...openAttrs(state.open) }),
  bind: (_, { api }) => api.internal.popup.checkPlacement(),
} satisfies SlotSpec<PopupState, PopupApi>

/** Holds the content of a sheet. */
export const viewportSlot = {
  present: state => state.presentation === 'sheet',
} satisfies SlotSpec<PopupState, PopupApi>
