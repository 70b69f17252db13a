import { type ComponentProps, Fragment } from 'react'
import { expect, test, vi } from 'vitest'
import { commands, page, userEvent } from 'vitest/browser'
import { centerOf, finger, mouse, restingCenterOf } from '#kit/behaviours/testing/pointer.ts'
import { render } from '#src/lib/testing/render.tsx'
import { MenuContent } from './menu-content.tsx'
import { MenuItem, MenuSubmenuRoot, MenuSubmenuTrigger, MenuTrigger } from './menu-parts.tsx'
import { MenuRoot } from './menu-root.tsx'

const item = (name: string) => page.getByRole('menuitem', { name, exact: true })
const focused = () => document.activeElement?.textContent
const wait = (ms: number) => new Promise(resolve => setTimeout(resolve, ms))

type MenuProps = ComponentProps<typeof MenuSubmenuRoot> & { readonly dir?: 'rtl' }

/** A menu with the submenus "Share" and "Export", which hold "Share 1", "Share 2" and so on. */
function Menu({ dir, presentation, ...submenu }: MenuProps) {
  return (
    <div dir={dir}>
      <MenuRoot presentation={presentation}>
        <MenuTrigger>File</MenuTrigger>
        <MenuContent style={{ width: 100 }}>
          {['Share', 'Export'].map(name => (
            <Fragment key={name}>
              <MenuSubmenuRoot {...submenu}>
                <MenuSubmenuTrigger style={{ display: 'block', width: '100%' }}>{name}</MenuSubmenuTrigger>
                <MenuContent style={{ width: 100 }}>
                  {[1, 2, 3, 4].map(number => (
                    <MenuItem key={number}>{`${name} ${number}`}</MenuItem>
                  ))}
                </MenuContent>
              </MenuSubmenuRoot>
              <MenuItem>{`${name} now`}</MenuItem>
            </Fragment>
          ))}
        </MenuContent>
      </MenuRoot>
    </div>
  )
}
const open = () => userEvent.click(page.getByRole('button', { name: 'File' }))

test.each([
  { dir: undefined, into: '{ArrowRight}', back: '{ArrowLeft}' },
  { dir: 'rtl' as const, into: '{ArrowLeft}', back: '{ArrowRight}' },
])('keys lead into a submenu and back ($dir)', async ({ dir, into, back }) => {
  render(<Menu dir={dir} />)
  await open()
  await expect.element(page.getByRole('menu')).toHaveFocus()
  await userEvent.keyboard('{Home}')
  await expect.element(item('Share')).toHaveFocus()
  await userEvent.keyboard(into)
  await expect.element(item('Share 1')).toHaveFocus()
  await userEvent.keyboard(`{ArrowDown}${back}`)
  expect(focused()).toBe('Share')
  await expect.element(item('Share 1')).not.toBeInTheDocument()
  await userEvent.keyboard('{Enter}{Escape}')
  expect(focused()).toBe('Share')
  await expect.element(item('Export')).toBeVisible()
})

test('the pointer opens a submenu after a moment and reaches it across other items', async () => {
  render(<Menu />)
  await open()
  const share = centerOf(item('Share').element())
  await mouse.move(share)
  await expect.element(item('Share 4')).toBeVisible()
  expect(focused()).toBe('Share')

  const [x, y] = centerOf(item('Share now').element())
  await mouse.move([x + 5, y])
  await mouse.move([x + 20, y + 2])
  expect(focused()).toBe('Share')
  await mouse.move(centerOf(item('Share 3').element()))
  expect(focused()).toBe('Share 3')
})

test('the pointer switches to an item that it stops on, or at once when it turns away', async () => {
  render(<Menu />)
  await open()
  await mouse.move(centerOf(item('Share').element()))
  await expect.element(item('Share 1')).toBeVisible()
  const [x, y] = centerOf(item('Share now').element())
  await mouse.move([x + 5, y])
  await wait(200)
  expect(focused()).toBe('Share')
  await expect.poll(focused).toBe('Share now')
  await expect.element(item('Share 1')).not.toBeInTheDocument()

  await mouse.move(centerOf(item('Share').element()))
  await expect.element(item('Share 1')).toBeVisible()
  await mouse.move([x - 10, y])
  await mouse.move([x - 20, y])
  expect(focused()).toBe('Share now')
})

test('leaving an item in time keeps its submenu closed', async () => {
  render(<Menu delay={500} />)
  await open()
  await mouse.move(centerOf(item('Share').element()))
  await mouse.move(centerOf(item('Share now').element()))
  await wait(600)
  expect(item('Share 1').query()).toBeNull()
  await mouse.move(centerOf(item('Share').element()))
  await userEvent.keyboard('{ArrowDown}')
  await wait(600)
  expect(item('Share 1').query()).toBeNull()
})

test('a tap on another item chooses that while a submenu is open', async () => {
  render(<Menu />)
  await open()
  await userEvent.click(item('Share'))
  await finger.tap(centerOf(item('Share now').element()))
  await expect.element(page.getByRole('menu')).not.toBeInTheDocument()
})

test('a submenu that stays open holds back what would close it', async () => {
  const reasons: string[] = []
  const refuse = (isOpen: boolean, { reason, cancel }: { reason: string; cancel: () => void }) => {
    if (isOpen) return
    reasons.push(reason)
    cancel()
  }
  render(<Menu onOpenChange={refuse} />)
  await open()
  await userEvent.keyboard('{Home}{ArrowRight}')
  await userEvent.click(item('Export'))
  await mouse.click([400, 400])
  await expect.element(item('Share 1')).toBeVisible()
  expect(new Set(reasons)).toEqual(new Set(['submenu-switch', 'outside-press', 'parent-close']))
})

test('choosing in a submenu closes all menus and gives the focus back, and sends no form around them', async () => {
  const onSubmit = vi.fn((event: { preventDefault(): void }) => event.preventDefault())
  render(
    <form onSubmit={onSubmit}>
      <Menu />
    </form>,
  )
  await open()
  await userEvent.click(item('Export'))
  await userEvent.click(item('Export 2'))
  await expect.element(page.getByRole('menu')).not.toBeInTheDocument()
  expect(focused()).toBe('File')
  expect(onSubmit).not.toHaveBeenCalled()
})

test('in a sheet a submenu takes the place of the other items, until its own is pressed again', async () => {
  await commands.media({ reducedMotion: 'reduce' })
  render(<Menu presentation="sheet" />)
  await open()
  await expect.element(item('Share')).toBeVisible()
  await mouse.move(centerOf(item('Share').element()))
  await wait(150)
  expect(item('Share 1').query()).toBeNull()
  await finger.tap(await restingCenterOf(item('Share').element()))
  await expect.element(item('Share 1')).toBeVisible()
  await expect.element(item('Export')).not.toBeInTheDocument()
  await finger.tap(await restingCenterOf(item('Share').element()))
  await expect.element(item('Export')).toBeVisible()
  await expect.element(item('Share')).toHaveFocus()
  await commands.media({ reducedMotion: null })
})
