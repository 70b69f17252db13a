import { isNothingFocused } from '#kit/behaviours/focus-request.ts'
import { scrollIntoViewWithin } from '#kit/behaviours/scroll-into-view.ts'
import type { ComponentContext } from '#kit/core/declaring/declaration.ts'
import { containsComposed } from '#kit/core/input/page.ts'
import { showsError } from '#kit/core/parts/part-lookups.ts'
import type { PartProps } from '#kit/core/parts/part.ts'
import type { Store } from '#kit/core/state/store.ts'
import { createPopup, type PopupApi } from '#kit/overlays/popup/create-popup.ts'
import type { HideRequest, OpenRequest, OpenRequests, OpenResult } from '#kit/overlays/popup/open-requests.ts'
import type { PopupController } from '#kit/overlays/popup/popup-controller.ts'
import type { Presentation } from '#kit/overlays/popup/popup-presentation.ts'
import type { PopupOptionKinds } from '#kit/overlays/popup/popup-state.ts'
import { createMenuActions, type MenuActions } from './menu-actions.ts'
import { createMenuChoices, type MenuChoices } from './menu-choices.ts'
import { createMenuEntries, type MenuEntries, type MenuEntry } from './menu-entries.ts'
import { createMenuHover, type MenuHover } from './menu-hover.ts'
import { createMenuKeys, type MenuKeys } from './menu-keys.ts'
import { menuPreset, menuRules } from './menu-rules.ts'
import type { menuOptions, MenuState } from './menu-state.ts'
import { createTriggerPress, type TriggerPress } from './trigger-press.ts'
import type { MenubarController } from './menubar-controller.ts'

/** Where the focus goes in a menu that opens: to an end of its items, to the menu itself, or nowhere. */
export type MenuFocus = 'first' | 'last' | 'popup' | 'none'
export type MenuOpenRequest = OpenRequest & { readonly focus?: MenuFocus }

export type MenuContext = ComponentContext<PopupOptionKinds & typeof menuOptions, MenuState>
export type MenuApi = Omit<PopupApi, 'internal'> & { readonly internal: MenuInternal }

export function createMenuApi(context: MenuContext): MenuApi {
  const internal = new MenuInternal(context)
  return { ...internal.api, internal }
}

/** A menu as its own parts and its submenus see it. */
export class MenuInternal {
  readonly id: string
  readonly store: Store<MenuState>
  /** The menu from which this one opens. */
  readonly parent: MenuInternal | undefined
  readonly children = new Set<MenuInternal>()
  readonly bar: MenubarController | undefined
  readonly api: Omit<PopupApi, 'internal'>
  readonly popup: PopupController
  readonly control: OpenRequests
  readonly presentation: Presentation | undefined
  readonly entries: MenuEntries
  readonly hover: MenuHover
  readonly keys: MenuKeys
  readonly actions: MenuActions
  readonly choices: MenuChoices
  readonly triggerPress: TriggerPress
  /** How often the menu has closed: tells later whether it has since. */
  closes = 0
  /** Whether only the pointer's way over a menubar opened the menu. */
  isOpenedByHover = false
  /** A page that opens the menu itself asks for nothing in particular. */
  #pendingFocus: MenuFocus = 'first'
  readonly #context: MenuContext

  constructor(context: MenuContext) {
    const { parent, menubar } = context.options()
    this.#context = context
    this.id = context.id
    this.store = context.store
    this.parent = parent?.internal
    this.bar = parent ? undefined : menubar?.()
    this.entries = createMenuEntries(
      context.store,
      () => this.popup.element,
      () => this.#keepFocus(),
    )
    this.hover = createMenuHover(this)
    this.keys = createMenuKeys(this)
    this.actions = createMenuActions(this)
    this.choices = createMenuChoices(this)
    this.triggerPress = createTriggerPress(this)

    const { internal, ...api } = createPopup(context, {
      preset: menuPreset,
      // A submenu goes with the menu that it opened from.
      behavior: { blur: parent ? 'never' : 'always' },
      rules: () => menuRules(this),
    })
    this.api = api
    this.popup = internal.popup
    this.control = internal.control
    this.presentation = internal.presentation
    this.parent?.children.add(this)
    context.onDestroy(() => {
      this.parent?.children.delete(this)
      this.hover.end()
    })
  }

  get root(): MenuInternal {
    return this.parent?.root ?? this
  }
  get isOpen(): boolean {
    return this.store.get().open
  }
  get openSubmenu(): MenuInternal | undefined {
    const { openChild } = this.store.get()
    return openChild === null ? undefined : [...this.children].find(({ id }) => id === openChild)
  }
  /** The trigger that owns the menu, else the first one. */
  get triggerElement(): HTMLElement | undefined {
    const key = this.store.get().trigger ?? undefined
    return this.#context.element('trigger', key) ?? this.#context.element('context-trigger', key)
  }
  /** Whether an area owns the menu, and not a trigger. */
  get isContextMenu(): boolean {
    const { trigger } = this.store.get()
    return this.#context.parts().some(({ slot, key }) => slot === 'context-trigger' && key === trigger)
  }
  /** Whether the items stay in the document while the menu is closed. */
  get isKeptMounted(): boolean {
    return this.#context.parts().some(({ slot, props }) => slot === 'content' && props.keepMounted === true)
  }

  options() {
    return this.#context.options()
  }

  onDestroy(callback: () => void) {
    this.#context.onDestroy(callback)
  }

  partProps(slot: string, key?: string): PartProps {
    return this.#context.props(slot, key)
  }

  /** Whether the page draws the item from its state, and so can show what it failed with. */
  showsError(item: string): boolean {
    return showsError(this.#context.parts(), 'item', item)
  }

  isInTrigger(node: Node): boolean {
    return this.#context
      .parts()
      .some(({ slot, el, props }) => slot === 'trigger' && !props.disabled && el?.contains(node))
  }

  /** Whether the node lies in the menu or in one of its submenus. */
  treeContains(node: Node): boolean {
    const content = this.popup.element ?? this.#context.element('content')
    return (
      (content !== undefined && containsComposed(content, node)) ||
      [...this.children].some(child => child.treeContains(node))
    )
  }

  /** The item of the menu, or of a submenu, that the element is. */
  findEntry(element: Element): MenuEntry | undefined {
    const own = this.entries.of(element)
    if (own) return own
    for (const child of this.children) {
      const found = child.findEntry(element)
      if (found) return found
    }
    return undefined
  }

  show(request: MenuOpenRequest): OpenResult {
    return this.control.show(request)
  }

  hide(request: HideRequest): boolean {
    return this.control.hide(request)
  }

  /** Moves the open menu to another trigger, or to another point of its area. */
  takeOver(request: OpenRequest) {
    this.store.set({ opening: {} })
    this.control.takeOver(request)
    this.popup.place()
  }

  /** From now on the menus show what changes in them: an item that leaves them open has changed something. */
  showNews() {
    this.store.set({ opening: null })
    this.parent?.showNews()
  }

  /** Closes all menus after an item was chosen. */
  closeAll(event: Event) {
    this.root.hide({ reason: 'item-press', event, focus: 'unless-moved' })
  }

  /** Goes from a submenu back to the item that opened it. */
  closeToTrigger(event: Event) {
    if (this.hide({ reason: 'escape-key', event, focus: false })) this.focusTriggerItem()
  }

  focusTriggerItem() {
    const entry = this.parent?.entries.of(this.triggerElement ?? null)
    if (entry) this.parent?.highlight(entry.key)
  }

  /** Highlights an item, or none, unless an open submenu of another one refuses to close. */
  highlight(key: string | null, { focus = true, scroll = false } = {}) {
    const open = this.openSubmenu
    const entry = this.entries.get(key)
    if (open && key !== null && entry?.submenu !== open && !open.hide({ reason: 'submenu-switch', focus: false }))
      return
    this.store.set({ highlighted: key })
    if (!focus) return
    const element = entry?.el ?? this.popup.element
    element?.focus({ preventScroll: true })
    if (scroll && entry) scrollIntoViewWithin(entry.el, this.popup.element)
  }

  /** An item that goes, or is rendered anew, takes the focus with it. */
  #keepFocus() {
    const { open, highlighted } = this.store.get()
    if (open && highlighted !== null && isNothingFocused()) this.highlight(this.entries.get(highlighted)?.key ?? null)
  }

  childOpenChanged(id: string, isOpen: boolean) {
    if (isOpen) this.hover.cancelHoverOpen()
    if (isOpen || this.store.get().openChild === id) this.store.set({ openChild: isOpen ? id : null })
  }

  /** Says what is highlighted once the menu is there. */
  requestFocus(focus: MenuFocus) {
    this.#pendingFocus = focus
  }

  runPendingFocus() {
    if (!this.popup.element) return
    const focus = this.#pendingFocus
    this.#pendingFocus = 'none'
    if (focus === 'none') return
    const entry = focus === 'popup' ? undefined : this.entries.next(undefined, focus === 'first' ? 1 : -1)
    this.highlight(entry?.key ?? null, { scroll: true })
  }
}
