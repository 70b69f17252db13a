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

/** What a change or a commit carries; components add fields of their own. */
export type CommitDetails<Extra extends object = object> = Extra & {
  readonly reason: ChangeReason
  readonly event?: Event
  readonly source: ChangeSource
}

/** What `on<Key>Change` gets: it may cancel the change. */
export type ChangeDetails<Extra extends object = object> = CommitDetails<Extra> & {
  cancel(): void
  readonly canceled: boolean
}

/** What asks for a change: the source is worked out from the reason and the event when it isn't given. */
export type ChangeRequest = {
  readonly reason: ChangeReason
  readonly event?: Event
  readonly source?: ChangeSource
  readonly [field: string]: unknown
}
