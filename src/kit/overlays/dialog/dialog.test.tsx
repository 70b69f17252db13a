import { type ReactNode, useState } from 'react'
import { expect, test, vi } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { mouse } from '#kit/behaviours/testing/pointer.ts'
import { createController } from '#kit/core/declaring/controller.ts'
import { render } from '#src/lib/testing/render.tsx'
import type { DialogApi } from './dialog-api.ts'
import {
  AlertDialogClose,
  AlertDialogContent,
  AlertDialogRoot,
  AlertDialogTrigger,
  DialogBackdrop,
  DialogClose,
  DialogContent,
  DialogDescription,
  DialogRoot,
  DialogShortcut,
  DialogTitle,
  DialogTrigger,
} from './dialog-parts.tsx'

const button = (name: string) => page.getByRole('button', { name })
const dialog = (name: string) => page.getByRole('dialog', { name })
const CORNER = [2, 2] as const

const centred = { position: 'fixed', inset: 0, margin: 'auto', width: 200, height: 200 } as const
const Box = ({ title, children }: { readonly title: string; readonly children?: ReactNode }) => (
  <DialogContent style={centred}>
    <DialogTitle>{title}</DialogTitle>
    {children}
  </DialogContent>
)

test('a modal dialog holds the page and the focus until it closes', async () => {
  const { host } = render(
    <>
      <p inert>Always inert</p>
      <button>Outside</button>
      <DialogRoot>
        <DialogTrigger>Edit</DialogTrigger>
        <DialogBackdrop />
        <Box title="Name">
          <DialogDescription>Shown to others</DialogDescription>
          <button>First</button>
          <button>Last</button>
        </Box>
      </DialogRoot>
      <p role="status">Saved</p>
    </>,
  )
  await expect.element(button('Edit')).toHaveAttribute('aria-haspopup', 'dialog')
  await userEvent.click(button('Edit'))
  await expect.element(dialog('Name')).toHaveAccessibleDescription('Shown to others')
  await expect.element(button('First')).toHaveFocus()
  await expect.poll(() => host.querySelector('button')?.inert).toBe(true)
  expect(host.querySelector<HTMLElement>('[role=status]')?.inert).toBe(false)
  await userEvent.keyboard('{Shift>}{Tab}{/Shift}')
  await expect.element(button('Last')).toHaveFocus()
  await userEvent.keyboard('{Tab}')
  await expect.element(button('First')).toHaveFocus()
  await userEvent.keyboard('{Escape}')
  await expect.element(page.getByRole('dialog')).not.toBeInTheDocument()
  await expect.element(button('Edit')).toHaveFocus()
  expect(Array.from(host.querySelectorAll('[inert]'), ({ textContent }) => textContent)).toEqual(['Always inert'])
})

test('dialogs inside each other know it, and close from the inside out', async () => {
  const closes: string[] = []
  const note =
    (name: string) =>
    (open: boolean, { reason }: { reason: string }) => {
      if (!open) closes.push(`${name}: ${reason}`)
    }
  const outer = createController<DialogApi>()
  const { host } = render(
    <>
      <button>Page</button>
      <DialogRoot
        controller={outer}
        onOpenChange={note('outer')}
        onOpenChangeComplete={open => open || closes.push('gone')}
      >
        <Box title="Outer">
          <DialogRoot onOpenChange={note('inner')}>
            <DialogTrigger>More</DialogTrigger>
            <Box title="Inner" />
          </DialogRoot>
        </Box>
      </DialogRoot>
    </>,
  )
  outer.setOpen(true)
  await userEvent.click(button('More'))
  await expect.element(dialog('Inner')).toHaveAttribute('data-nested')
  const outerContent = host.querySelector<HTMLElement>('[data-nested-open]')
  expect(outerContent?.style.getPropertyValue('--dialog-stack')).toBe('1')
  await userEvent.keyboard('{Escape}')
  await expect.element(dialog('Outer')).not.toHaveAttribute('data-nested-open')
  expect(host.querySelector('button')?.inert).toBe(true)

  await userEvent.click(button('More'))
  await expect.element(dialog('Inner')).toBeVisible()
  outer.close()
  await expect.poll(() => closes).toEqual(['inner: escape-key', 'outer: imperative', 'inner: parent-close', 'gone'])
  expect(host.querySelector('button')?.inert).toBe(false)
})

test('a dialog forgets one above it that the page takes away', async () => {
  const Page = ({ asks }: { readonly asks: boolean }) => (
    <DialogRoot defaultOpen>
      <Box title="Outer">
        {asks && (
          <DialogRoot defaultOpen>
            <DialogTrigger>More</DialogTrigger>
            <Box title="Inner" />
          </DialogRoot>
        )}
      </Box>
    </DialogRoot>
  )
  const { rerender } = render(<Page asks={false} />)
  await expect.element(dialog('Outer')).toBeVisible()
  rerender(<Page asks />)
  await expect.element(dialog('Outer')).toHaveAttribute('data-nested-open')
  rerender(<Page asks={false} />)
  await expect.element(dialog('Outer')).not.toHaveAttribute('data-nested-open')
})

test('a dialog waits for the action that closes it', async () => {
  const attempts: string[] = []
  let settle: { resolve: () => void; reject: (error: unknown) => void } | undefined
  const save = () => new Promise<void>((resolve, reject) => (settle = { resolve, reject }))
  const controller = createController<DialogApi>()
  render(
    <DialogRoot controller={controller} onDismissAttempt={({ reason }) => attempts.push(reason)}>
      <Box title="Form">
        <DialogClose>Cancel</DialogClose>
        <DialogClose value="saved" action={save}>
          {({ error }) => (error instanceof Error ? error.message : 'Save')}
        </DialogClose>
      </Box>
    </DialogRoot>,
  )
  const answer = controller.open()
  await userEvent.click(button('Save'))
  await expect.element(button('Save')).toHaveAttribute('aria-busy', 'true')
  await expect.element(button('Cancel')).toHaveAttribute('data-disabled')
  await userEvent.keyboard('{Escape}')
  expect(attempts).toEqual(['escape-key'])
  settle?.reject(new Error('Offline'))
  await expect.element(button('Offline')).toBeVisible()
  await expect.element(button('Cancel')).not.toHaveAttribute('aria-disabled')

  await userEvent.click(button('Offline'))
  settle?.resolve()
  expect(await answer).toMatchObject({ reason: 'action', returnValue: 'saved' })

  void controller.open()
  await userEvent.click(button('Save'))
  const late = settle
  controller.close()
  const next = controller.open()
  late?.resolve()
  await expect.element(dialog('Form')).toBeVisible()
  controller.close()
  expect(await next).toMatchObject({ reason: 'imperative' })
})

test('a failure is reported when the dialog that would show it has closed meanwhile', async () => {
  const report = vi.spyOn(window, 'reportError').mockImplementation(() => {})
  const save = Promise.withResolvers<void>()
  const controller = createController<DialogApi>()
  render(
    <DialogRoot controller={controller} defaultOpen>
      <Box title="Form">
        <DialogClose action={() => save.promise}>Save</DialogClose>
      </Box>
    </DialogRoot>,
  )
  await userEvent.click(button('Save'))
  controller.close()
  const failure = new Error('offline')
  save.reject(failure)
  await expect.poll(() => report.mock.calls).toEqual([[failure]])
  report.mockRestore()
})

test('a dialog beside the page stays while the page has the focus', async () => {
  render(
    <>
      <button>Page</button>
      <DialogRoot modal={false} defaultOpen>
        <Box title="Beside" />
      </DialogRoot>
    </>,
  )
  await expect.element(dialog('Beside')).toHaveFocus()
  await userEvent.tab()
  await expect.element(dialog('Beside')).not.toHaveFocus()
  button('Page').element().focus()
  await new Promise(resolve => setTimeout(resolve, 50))
  await expect.element(dialog('Beside')).toBeVisible()
})

test('the page can be used while what surrounds an open modal dialog is hidden', async () => {
  const Page = ({ isNarrow }: { readonly isNarrow: boolean }) => (
    <>
      <button>Page</button>
      <aside style={{ display: isNarrow ? 'none' : 'block' }}>
        <DialogRoot defaultOpen>
          <Box title="Pane" />
        </DialogRoot>
      </aside>
    </>
  )
  const { host, rerender } = render(<Page isNarrow={false} />)
  const isInert = () => host.querySelector('button')?.inert
  await expect.poll(isInert).toBe(true)
  rerender(<Page isNarrow />)
  await expect.poll(isInert).toBe(false)
  expect(getComputedStyle(document.documentElement).overflowY).toBe('visible')
  await userEvent.click(button('Page'))
  await expect.element(button('Page')).toHaveFocus()
  rerender(<Page isNarrow={false} />)
  await expect.poll(isInert).toBe(true)
  await expect.element(dialog('Pane')).toHaveFocus()
})

test('a held key presses only what its first stroke pressed', async () => {
  const onOpenChange = vi.fn()
  render(
    <AlertDialogRoot onOpenChange={onOpenChange}>
      <AlertDialogTrigger>Delete…</AlertDialogTrigger>
      <AlertDialogContent>
        <AlertDialogClose>Cancel</AlertDialogClose>
      </AlertDialogContent>
    </AlertDialogRoot>,
  )
  await userEvent.keyboard('{Tab}{Enter>5/}')
  await expect.element(button('Cancel')).toHaveFocus()
  expect(onOpenChange).toHaveBeenCalledTimes(1)
  await userEvent.keyboard('{Enter>5/}')
  await expect.element(button('Delete…')).toHaveFocus()
  expect(onOpenChange).toHaveBeenCalledTimes(2)
})

test('an alert wants an answer', async () => {
  const attempts: string[] = []
  render(
    <AlertDialogRoot onDismissAttempt={({ reason }) => attempts.push(reason)}>
      <AlertDialogTrigger>Delete</AlertDialogTrigger>
      <AlertDialogContent style={centred}>
        <a href="#more">More</a>
        <AlertDialogClose>Keep</AlertDialogClose>
      </AlertDialogContent>
    </AlertDialogRoot>,
  )
  await userEvent.click(button('Delete'))
  const alert = page.getByRole('alertdialog', { name: 'Delete' })
  await expect.element(button('Keep')).toHaveFocus()
  await mouse.click(CORNER)
  expect(attempts).toEqual(['outside-press'])
  await expect.element(alert).toBeVisible()
  await userEvent.keyboard('{Escape}')
  await expect.element(alert).not.toBeInTheDocument()
})

test('a press on the backdrop closes a dialog, one that ends inside does not', async () => {
  render(
    <DialogRoot defaultOpen>
      <DialogBackdrop />
      <Box title="Open" />
    </DialogRoot>,
  )
  await expect.element(dialog('Open')).toHaveFocus()
  await mouse.down(CORNER)
  await mouse.up([innerWidth / 2, innerHeight / 2])
  await expect.element(dialog('Open')).toBeVisible()
  await mouse.click(CORNER)
  await expect.element(page.getByRole('dialog')).not.toBeInTheDocument()
})

test('an alert that code opens above a dialog can be used', async () => {
  const controller = createController<DialogApi>()
  render(
    <>
      <DialogRoot defaultOpen>
        <Box title="Below" />
      </DialogRoot>
      <main>
        <AlertDialogRoot controller={controller}>
          <AlertDialogContent>
            <AlertDialogClose>OK</AlertDialogClose>
          </AlertDialogContent>
        </AlertDialogRoot>
      </main>
    </>,
  )
  await expect.poll(() => document.querySelector('main')?.inert).toBe(true)
  controller.setOpen(true)
  await userEvent.click(button('OK'))
  await expect.element(page.getByRole('alertdialog')).not.toBeInTheDocument()
  await expect.element(dialog('Below')).toHaveFocus()
})

test('a dialog that becomes modal while it disappears leaves the page alone', async () => {
  const Page = ({ open }: { readonly open: boolean }) => (
    <>
      <style>{'[data-ending-style] { opacity: 0; transition: opacity 1s }'}</style>
      <button>Page</button>
      <DialogRoot open={open} modal={!open}>
        <Box title="Leaving" />
      </DialogRoot>
    </>
  )
  const { host, rerender } = render(<Page open />)
  await expect.element(dialog('Leaving')).toHaveFocus()
  rerender(<Page open={false} />)
  await new Promise(resolve => setTimeout(resolve, 100))
  expect(host.querySelector('[data-ending-style]')).not.toBeNull()
  expect(host.querySelector('button')?.inert).toBe(false)
})

test('a form answers for its dialog', async () => {
  const controller = createController<DialogApi>()
  render(
    <DialogRoot controller={controller}>
      <Box title="Form">
        <form method="dialog">
          <button value="yes">Yes</button>
        </form>
      </Box>
    </DialogRoot>,
  )
  const answer = controller.open()
  await userEvent.click(button('Yes'))
  expect(await answer).toEqual({ reason: 'close-press', source: 'mouse', returnValue: 'yes' })
})

test('a shortcut opens and closes a dialog, also from a trigger outside its root', async () => {
  const controller = createController<DialogApi>()
  const Page = ({ hasRoot }: { readonly hasRoot: boolean }) => (
    <>
      <DialogTrigger controller={controller} shortcut="ctrl+k">
        Search <DialogShortcut data-testid="keys" />
      </DialogTrigger>
      {hasRoot && (
        <DialogRoot controller={controller}>
          <Box title="Results" />
        </DialogRoot>
      )}
    </>
  )
  const { rerender } = render(<Page hasRoot={false} />)
  await expect.element(button('Search')).not.toHaveAttribute('aria-haspopup')
  await userEvent.keyboard('{Tab}')
  rerender(<Page hasRoot />)
  await expect.element(button('Search')).toHaveAttribute('aria-keyshortcuts', 'Control+K')
  await expect.element(button('Search')).toHaveFocus()
  await expect.element(page.getByTestId('keys')).toHaveTextContent('Ctrl+K')
  await userEvent.keyboard('{Control>}k{/Control}')
  await expect.element(dialog('Results')).toBeVisible()
})

test('each trigger shows its own shortcut', async () => {
  render(
    <DialogRoot>
      {['K', 'J'].map(key => (
        <DialogTrigger key={key} shortcut={`ctrl+${key}`}>
          {key} <DialogShortcut />
        </DialogTrigger>
      ))}
    </DialogRoot>,
  )
  await expect.element(button('K')).toHaveTextContent('Ctrl+K')
  await expect.element(button('J')).toHaveTextContent('Ctrl+J')
})

test('popups render into the container that the page gives them', async () => {
  const Page = () => {
    const [container, setContainer] = useState<HTMLElement | null>(null)
    return (
      <>
        <DialogRoot container={container} defaultOpen>
          <Box title="Moved" />
        </DialogRoot>
        <div id="container" ref={setContainer} />
      </>
    )
  }
  render(<Page />)
  await expect.element(dialog('Moved')).toBeVisible()
  expect(document.getElementById('container')?.firstElementChild).toBe(dialog('Moved').element())
})
