import { openAttrs } from '#kit/behaviours/state-attributes.ts'
import type { SlotSpec } from '#kit/core/declaring/declaration.ts'
import type { PopupController } from '#kit/overlays/popup/popup-controller.ts'

type ArrowApi = { readonly internal: { readonly popup: Pick<PopupController, 'checkPlacement'> } }

/** Points from the popup of a list to what it belongs to. */
export const arrowSlot = {
  state: ({ open }) => ({ open }),
  attrs: ({ open }) => ({ 'aria-hidden': 'true', ...openAttrs(open) }),
  bind: (_, { api }) => api.internal.popup.checkPlacement(),
} satisfies SlotSpec<{ open: boolean }, ArrowApi>
