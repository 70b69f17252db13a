import type { ModalModes } from '#kit/behaviours/modal-modes.ts'

/** What Tab does in an open popup: it cycles inside, goes on after the trigger, closes the popup, or is the browser's. */
export type TabMode = 'trap' | 'flow' | 'close' | 'native'

export type PopupBehavior = {
  readonly tab: TabMode | ((modes: ModalModes) => TabMode)
  /** What closes the popup when the window loses focus: that alone, only focus in an iframe elsewhere, or nothing. */
  readonly blur: 'always' | 'iframe' | 'never'
  /** Whether a press outside dismisses as the pointer goes down, or once it is released outside. */
  readonly outsidePress: 'pointerdown' | 'click'
  /** An outside press that dismisses the popup dismisses nothing below it. */
  readonly shield: boolean
  /** The trigger stays usable while the popup makes the page inert. */
  readonly keepTrigger: boolean
  /** A popup that is open from the start takes the focus. */
  readonly focusOnMount: boolean
  /** In Tab mode "flow", focus that moves elsewhere closes the popup. */
  readonly dismissOnFocusLoss: boolean
  /** The back gesture of Android closes the popup. */
  readonly closeWatcher: boolean
  /** Keyboard shortcuts of the page below are off. */
  readonly blocking: boolean | ((modes: ModalModes) => boolean)
  /** Opening and closing move focus at all. */
  readonly movesFocus: boolean
}

const trapOrFlow = ({ trapFocus }: ModalModes) => (trapFocus ? 'trap' : 'flow')

/** How each kind of popup behaves. Each row is written out: an inherited value hides whether it is meant. */
export const popupBehaviors = {
  menu: {
    tab: 'close',
    blur: 'always',
    outsidePress: 'pointerdown',
    shield: false,
    keepTrigger: true,
    focusOnMount: false,
    dismissOnFocusLoss: true,
    closeWatcher: false,
    blocking: false,
    movesFocus: true,
  },
  select: {
    tab: 'close',
    blur: 'always',
    outsidePress: 'pointerdown',
    shield: false,
    keepTrigger: true,
    focusOnMount: false,
    dismissOnFocusLoss: true,
    closeWatcher: false,
    blocking: false,
    movesFocus: true,
  },
  combobox: {
    tab: 'native',
    blur: 'always',
    outsidePress: 'pointerdown',
    shield: false,
    keepTrigger: true,
    focusOnMount: false,
    dismissOnFocusLoss: true,
    closeWatcher: false,
    blocking: false,
    movesFocus: true,
  },
  popover: {
    tab: trapOrFlow,
    blur: 'iframe',
    outsidePress: 'pointerdown',
    shield: false,
    keepTrigger: true,
    focusOnMount: false,
    dismissOnFocusLoss: true,
    closeWatcher: false,
    blocking: false,
    movesFocus: true,
  },
  dialog: {
    tab: trapOrFlow,
    blur: 'never',
    outsidePress: 'click',
    shield: true,
    keepTrigger: false,
    focusOnMount: true,
    dismissOnFocusLoss: false,
    closeWatcher: true,
    blocking: ({ inertAndLock }) => inertAndLock,
    movesFocus: true,
  },
  tooltip: {
    tab: 'native',
    blur: 'always',
    outsidePress: 'pointerdown',
    shield: false,
    keepTrigger: true,
    focusOnMount: false,
    dismissOnFocusLoss: true,
    closeWatcher: false,
    blocking: false,
    movesFocus: false,
  },
  hoverCard: {
    tab: 'flow',
    blur: 'always',
    outsidePress: 'pointerdown',
    shield: false,
    keepTrigger: true,
    focusOnMount: false,
    dismissOnFocusLoss: true,
    closeWatcher: false,
    blocking: false,
    movesFocus: true,
  },
  navigationMenu: {
    tab: 'flow',
    blur: 'never',
    outsidePress: 'pointerdown',
    shield: false,
    keepTrigger: true,
    focusOnMount: false,
    dismissOnFocusLoss: true,
    closeWatcher: false,
    blocking: false,
    movesFocus: true,
  },
} satisfies Record<string, PopupBehavior>

export type PopupKind = keyof typeof popupBehaviors

export const tabModeOf = ({ tab }: PopupBehavior, modes: ModalModes): TabMode =>
  typeof tab === 'function' ? tab(modes) : tab
