import { type ReactNode, useLayoutEffect, useRef, useState } from 'react'
import { flushSync } from 'react-dom'
import { createRoot } from 'react-dom/client'
import { type Controller, createController } from '#kit/core/declaring/controller.ts'
import { MenuContent } from './menu-content.tsx'
import type { MenuApi } from './menu-internal.ts'
import { MenuItem, MenuTrigger } from './menu-parts.tsx'
import { MenuRoot } from './menu-root.tsx'

const names = Array.from({ length: 200 }, (_, index) => `Item ${index}`)
const STEPS = 50
/** More than there are rounds: each opens a menu of its own. */
const MENUS = 30
const SCROLLING = { height: 200, overflow: 'auto' } as const
const handle = () => {}

const kitItems = names.map(name => (
  <MenuItem key={name} value={name}>
    {name}
  </MenuItem>
))
const KitMenu = ({ controller }: { readonly controller: object }) => (
  <MenuRoot controller={controller} modal={false}>
    <MenuTrigger>Kit</MenuTrigger>
    <MenuContent style={SCROLLING}>{kitItems}</MenuContent>
  </MenuRoot>
)
const OpenKitMenu = () => (
  <MenuRoot defaultOpen modal={false}>
    <MenuContent id="kit" style={SCROLLING}>
      {kitItems}
    </MenuContent>
  </MenuRoot>
)

function PlainMenu({ trigger }: { readonly trigger?: HTMLElement }) {
  const [highlighted, highlight] = useState(0)
  const menu = useRef<HTMLDivElement>(null)
  useLayoutEffect(() => {
    if (!trigger || !menu.current) return undefined
    menu.current.showPopover()
    const { style, offsetWidth, offsetHeight } = menu.current
    const { left, bottom } = trigger.getBoundingClientRect()
    style.left = `${Math.min(left, innerWidth - offsetWidth)}px`
    style.top = `${Math.min(bottom, innerHeight - offsetHeight)}px`
    return () => trigger.focus()
  }, [trigger])
  useLayoutEffect(() => menu.current?.querySelector<HTMLElement>('[data-highlighted]')?.focus(), [highlighted])
  return (
    <div
      ref={menu}
      role="menu"
      popover={trigger && 'manual'}
      style={SCROLLING}
      onKeyDown={() => highlight((highlighted + 1) % names.length)}
    >
      {names.map((name, index) => (
        <div
          key={name}
          role="menuitem"
          tabIndex={-1}
          data-highlighted={index === highlighted ? '' : undefined}
          onClick={handle}
          onPointerMove={handle}
        >
          {name}
        </div>
      ))}
    </div>
  )
}
function PlainRoot({ onReady }: { readonly onReady: (open: () => void) => void }) {
  const [isOpen, setOpen] = useState(false)
  const [trigger, setTrigger] = useState<HTMLElement | null>(null)
  useLayoutEffect(() => onReady(() => setOpen(true)), [onReady])
  return (
    <>
      <button ref={setTrigger}>Plain</button>
      {isOpen && trigger && <PlainMenu trigger={trigger} />}
    </>
  )
}

function mount(element: ReactNode) {
  const host = document.body.appendChild(document.createElement('div'))
  flushSync(() => createRoot(host).render(element))
  return host
}
const kitMenus: Controller<MenuApi>[] = []
const plainMenus: (() => void)[] = []
for (let index = 0; index < MENUS; index++) {
  const controller = createController<MenuApi>()
  kitMenus.push(controller)
  mount(<KitMenu controller={controller} />)
  mount(<PlainRoot onReady={open => plainMenus.push(open)} />)
}
mount(<OpenKitMenu />)
const plain = mount(<PlainMenu />)

function goDown(menu: Element | null) {
  for (let step = 0; step < STEPS; step++) {
    const event = new KeyboardEvent('keydown', { key: 'ArrowDown', bubbles: true, cancelable: true })
    const item = menu?.querySelector('[data-highlighted]') ?? menu?.querySelector('[role=menuitem]')
    flushSync(() => item?.dispatchEvent(event))
  }
}

export const benches = [
  {
    name: 'opening a menu of 200 items',
    atMost: 2,
    run: () => flushSync(() => void kitMenus.pop()?.setOpen(true)),
    baseline: () => flushSync(() => plainMenus.pop()?.()),
  },
  {
    name: 'going down in a menu of 200 items',
    atMost: 1,
    run: () => goDown(document.querySelector('#kit')),
    baseline: () => goDown(plain),
  },
]
