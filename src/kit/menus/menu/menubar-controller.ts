import type { ModalKind } from '#kit/behaviours/modal-modes.ts'
import type { HideRequest } from '#kit/overlays/popup/open-requests.ts'
import type { MenuFocus, MenuOpenRequest } from './menu-internal.ts'

/** A menu as its menubar sees it. */
export type MenubarMember = {
  readonly isOpen: () => boolean
  readonly disabled: () => boolean
  readonly open: (request: MenuOpenRequest) => void
  readonly close: (request: HideRequest) => void
}

/** What a row of menus does for each of them: one tab stop, arrow keys between the menus, one of them open at a time. */
export type MenubarController = {
  readonly disabled: boolean
  /** The id of the menu whose trigger is the tab stop, if that is decided. */
  readonly stop: string | null
  readonly isStop: (menu: string, isEnabled: boolean) => boolean
  /** The result leaves the bar. */
  readonly join: (menu: string, trigger: HTMLElement, member: MenubarMember) => () => void
  /** Told when `stop` or `disabled` may have changed. */
  readonly subscribe: (listener: () => void) => () => void
  /** Says where the focus goes in the menu that the key opens. */
  readonly triggerKeydown: (
    event: KeyboardEvent,
    menu: string,
    trigger: HTMLElement,
    isDisabled: boolean,
  ) => MenuFocus | false
  /** Moves to the next or the previous menu; "close" closes the open one, anything else but false uses the key up. */
  readonly menuArrow: (menu: string, direction: 1 | -1, event: KeyboardEvent) => 'close' | boolean
  /** Whether the node is on a trigger of the bar: a press there leaves the open menu to the bar. */
  readonly onTrigger: (target: Node) => boolean
  /** Stays usable while a menu makes the page inert. */
  readonly element: HTMLElement | undefined
  readonly modal: ModalKind | undefined
  readonly orientation: 'horizontal' | 'vertical'
  /** False keeps the menu closed. */
  readonly opening: (menu: string, event: Event | undefined) => boolean
  readonly openChanged: (menu: string, isOpen: boolean) => void
  readonly hover: (menu: string, event: PointerEvent) => void
  readonly hoverMove: (menu: string, event: PointerEvent) => void
  readonly leave: (menu: string, event: PointerEvent, popup: HTMLElement | undefined) => void
  /** The pointer is in a menu of the bar. */
  readonly enterMenu: () => void
}
