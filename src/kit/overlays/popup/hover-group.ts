import type { ChangeReason } from '#kit/core/state/change-source.ts'
import type { PopupInternal } from './popup-internal.ts'

/** So long after the last tooltip has closed, the next one opens at once. */
const WARM_MS = 400

/** The page's tooltips: at most one is open. */
const tooltips: { open: PopupInternal | undefined; closedAt: number } = { open: undefined, closedAt: -Infinity }

const isWarm = () => tooltips.open !== undefined || performance.now() - tooltips.closedAt < WARM_MS

/** Lets a popup share its place with others of its kind, and follow them without a delay. */
export function hoverGroup(popup: PopupInternal) {
  const closeOther = (event?: Event) => {
    const { open } = tooltips
    if (open && open !== popup) open.control.hide({ reason: groupCloseReason(event), event, focus: false })
  }
  const leave = () => {
    if (tooltips.open !== popup) return
    tooltips.open = undefined
    tooltips.closedAt = performance.now()
  }
  popup.onDestroy(leave)
  return {
    /** Whether another popup is open, or was until just now. */
    isWarm,
    delay: (ms: number): number => (isWarm() ? 0 : ms),
    /** Makes place before the popup opens. */
    closeOther,
    openChanged: (open: boolean) => {
      if (!open) return leave()
      closeOther()
      tooltips.open = popup
    },
    /** Takes the place for a popup that was open from the start. */
    join: () => {
      tooltips.open ??= popup
    },
  }
}
/** Why one tooltip makes place for another. */
function groupCloseReason(event?: Event): ChangeReason {
  if (event instanceof FocusEvent) return 'focus-out'
  return event ? 'trigger-hover' : 'imperative'
}
export type HoverGroup = ReturnType<typeof hoverGroup>
