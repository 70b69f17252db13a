import { eventInputType } from '../input/modality.ts'

/** Who made a change. "virtual" is a click made by assistive technology. */
export type ChangeSource = 'agent' | 'programmatic' | 'keyboard' | 'mouse' | 'touch' | 'pen' | 'virtual'

/** Why a state changed. */
export type ChangeReason =
  | 'accessibility-adjust'
  | 'action'
  | 'anchor-hidden'
  | 'aspect-ratio-change'
  | 'back'
  | 'caret-move'
  | 'clear-press'
  | 'close-press'
  | 'collapse'
  | 'content-resize'
  | 'cut'
  | 'decrement-press'
  | 'drag'
  | 'drop'
  | 'escape-key'
  | 'find-in-page'
  | 'flip-press'
  | 'focus-in'
  | 'focus-out'
  | 'image-error'
  | 'image-load'
  | 'imperative'
  | 'increment-press'
  | 'input-change'
  | 'input-commit'
  | 'item-hover'
  | 'item-press'
  | 'item-removed'
  | 'list-navigation'
  | 'move-key'
  | 'outside-press'
  | 'page-hide'
  | 'parent-close'
  | 'paste'
  | 'pinch'
  | 'press'
  | 'redo'
  | 'remove-press'
  | 'reset'
  | 'resize'
  | 'restore'
  | 'rotate-key'
  | 'rotate-press'
  | 'scrub'
  | 'shortcut'
  | 'src-change'
  | 'step-key'
  | 'submenu-switch'
  | 'swipe'
  | 'timeout'
  | 'track-press'
  | 'trigger-focus'
  | 'trigger-hover'
  | 'trigger-press'
  | 'trigger-release'
  | 'undo'
  | 'unmount'
  | 'wheel'
  | 'window-blur'
  | 'zoom-input'
  | 'zoom-key'

/** What a caller says of the change that it asks for; without a reason it is the code's own doing. */
export type ChangeCause = { readonly reason?: ChangeReason; readonly event?: Event }

/** Reasons that are nobody's doing, whatever event is under way. */
export const programmaticReasons: ReadonlySet<ChangeReason> = new Set<ChangeReason>([
  'image-load',
  'image-error',
  'imperative',
  'item-removed',
  'unmount',
  'reset',
  'restore',
  'timeout',
  'resize',
  'page-hide',
])

/** Reasons that dismiss a popup. */
export const dismissReasons: ReadonlySet<ChangeReason> = new Set<ChangeReason>([
  'escape-key',
  'outside-press',
  'focus-out',
  'window-blur',
  'back',
  'swipe',
])
export const isDismissReason = (reason: ChangeReason) => dismissReasons.has(reason)

let current: ChangeSource | undefined

/** Runs the function as the doing of the source. */
export function withSource<T>(source: ChangeSource, fn: () => T): T {
  const outer = current
  current = source
  try {
    return fn()
  } finally {
    current = outer
  }
}

export const isAgentSource = () => current === 'agent'

/** The source of a change; `inputType` tells what its event stands for, if it has one. */
export function changeSource(reason: ChangeReason, inputType?: () => ChangeSource): ChangeSource {
  if (current === 'agent') return current
  if (programmaticReasons.has(reason)) return 'programmatic'
  const source = inputType?.() ?? 'programmatic'
  return source === 'programmatic' ? (current ?? source) : source
}

export const eventSource = (reason: ChangeReason, event?: Event) =>
  changeSource(reason, event && (() => eventInputType(event)))
