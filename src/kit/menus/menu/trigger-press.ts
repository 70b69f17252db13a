import { isHeldPress } from '#kit/core/input/held-keys.ts'
import { containsComposed, deepActiveElement } from '#kit/core/input/page.ts'
import type { MenuFocus, MenuInternal } from './menu-internal.ts'
import { isTriggerDisabled, type MenuTriggerProps } from './trigger-attributes.ts'

/** A shorter press is a click. */
const HOLD_MS = 200
/** A hand isn't steady. */
const STILL_PX = 4
const ITEMS = '[role="menuitem"], [role="menuitemcheckbox"], [role="menuitemradio"]'

/** Opens a menu by presses on its triggers. One press may go on to an item, and choose that where it ends. */
export function createTriggerPress(menu: MenuInternal) {
  const { store } = menu
  /** The click that ends a press already had its effect when the pointer went down. */
  let isClickDone = false

  const isDisabled = (props: MenuTriggerProps) => isTriggerDisabled(store.get(), props)
  const isOthers = (trigger: string) => {
    const { open, trigger: owner } = store.get()
    return open && owner !== null && owner !== trigger
  }
  /** Gives whether the menu is to be open now. */
  const toggle = (key: string, { payload }: MenuTriggerProps, event: Event, focus: MenuFocus): boolean => {
    const request = { reason: 'trigger-press', event, trigger: key, payload } as const
    if (isOthers(key)) menu.takeOver(request)
    else if (menu.isOpen) {
      menu.hide({ reason: 'trigger-press', event })
      return false
    } else void menu.show({ ...request, focus })
    return true
  }
  /** The press took the focus out of a menu that was there already. */
  const refocusSoon = () =>
    requestAnimationFrame(() => {
      const trigger = menu.triggerElement
      const isOnTrigger = trigger && containsComposed(trigger, deepActiveElement(trigger.ownerDocument))
      if (menu.isOpen && isOnTrigger) menu.highlight(store.get().highlighted)
    })

  const followPress = (down: PointerEvent, trigger: HTMLElement, hasOpened: boolean) => {
    const following = new AbortController()
    const end = (event: PointerEvent) => {
      following.abort()
      const target = event.composedPath()[0]
      const isOnTrigger = target instanceof Node && containsComposed(trigger, target)
      if (!isOnTrigger || event.type === 'pointercancel') isClickDone = false
      const distance = Math.hypot(event.clientX - down.clientX, event.clientY - down.clientY)
      const isClick = event.timeStamp - down.timeStamp < HOLD_MS || (isOnTrigger && distance <= STILL_PX)
      if (hasOpened && menu.isOpen && !isClick && event.type === 'pointerup') release(event, target, isOnTrigger)
    }
    // The page may keep the event from coming further than the trigger.
    const options = { capture: true, signal: following.signal }
    window.addEventListener('pointerup', end, options)
    window.addEventListener('pointercancel', end, options)
  }
  const release = (event: PointerEvent, target: EventTarget | undefined, isOnTrigger: boolean) => {
    const item = target instanceof Element ? target.closest(ITEMS) : null
    const entry = item && menu.findEntry(item)
    if (entry) {
      if (!entry.disabled && !entry.submenu) entry.choose(event)
    } else if (!isOnTrigger && !(target instanceof Node && menu.treeContains(target))) {
      menu.hide({ reason: 'trigger-release', event, focus: false })
    }
  }

  return {
    click: (key: string, props: MenuTriggerProps, event: Event) => {
      const isDone = isClickDone
      isClickDone = false
      if (!isDone && !isDisabled(props)) toggle(key, props, event, 'first')
    },
    pointerdown: (key: string, props: MenuTriggerProps, event: PointerEvent, trigger: HTMLElement) => {
      if (event.button !== 0 || event.pointerType === 'touch' || isDisabled(props)) return
      isClickDone = true
      const isKept = menu.isOpen && menu.isOpenedByHover && !isOthers(key)
      if (isKept) refocusSoon()
      const hasOpened = !isKept && toggle(key, props, event, 'popup')
      menu.isOpenedByHover = false
      followPress(event, trigger, hasOpened)
    },
    keydown: (key: string, props: MenuTriggerProps, event: KeyboardEvent, trigger: HTMLElement) => {
      const { payload } = props
      if (isHeldPress(event)) return event.preventDefault()
      const barFocus = menu.bar?.triggerKeydown(event, menu.id, trigger, isDisabled(props))
      const focus = barFocus || (isDisabled(props) ? undefined : focusByKey(event.key, trigger))
      if (!focus) return
      event.preventDefault()
      void menu.show({ focus, reason: 'trigger-press', event, trigger: key, payload })
    },
  }
}
export type TriggerPress = ReturnType<typeof createTriggerPress>

const isPressKey = (key: string) => key === 'Enter' || key === ' '

function focusByKey(key: string, trigger: HTMLElement): 'first' | 'last' | undefined {
  if (key === 'ArrowUp') return 'last'
  // A button turns Enter and Space into a click itself.
  const isPress = isPressKey(key) && trigger.localName !== 'button'
  return key === 'ArrowDown' || isPress ? 'first' : undefined
}
