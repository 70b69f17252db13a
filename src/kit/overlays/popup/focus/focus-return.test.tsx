import { type ReactNode, useState } from 'react'
import { expect, test } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { centerOf, mouse } from '#kit/behaviours/testing/pointer.ts'
import { createController } from '#kit/core/declaring/controller.ts'
import { render } from '#src/lib/testing/render.tsx'
import { DialogContent, DialogRoot, DialogTrigger } from '#kit/overlays/dialog/dialog-parts.tsx'
import type { PopupApi } from '../create-popup.ts'
import { PopoverContent, PopoverRoot, PopoverTrigger } from '#kit/overlays/popover/popover-parts.tsx'
import { TooltipContent, TooltipRoot, TooltipTrigger } from '#kit/overlays/tooltip/tooltip-parts.tsx'

const button = (name: string) => page.getByRole('button', { name })

test('after a shortcut focus returns to the editor, with its selection', async () => {
  const { host } = render(
    <>
      <div contentEditable suppressContentEditableWarning>
        Some text
      </div>
      <PopoverRoot>
        <PopoverTrigger shortcut="ctrl+k">Links</PopoverTrigger>
        <PopoverContent>
          <input />
        </PopoverContent>
      </PopoverRoot>
    </>,
  )
  const editor = host.querySelector('div')
  const text = editor?.firstChild
  editor?.focus()
  if (text) getSelection()?.setBaseAndExtent(text, 9, text, 5)
  await userEvent.keyboard('{Control>}k{/Control}')
  await expect.element(page.getByRole('textbox').last()).toHaveFocus()
  await userEvent.keyboard('{Escape}')
  await expect.poll(() => document.activeElement).toBe(editor)
  const selection = getSelection()
  expect([selection?.toString(), selection?.anchorOffset, selection?.focusOffset]).toEqual(['text', 9, 5])
})

test.each([true, false])(
  'dialogs that follow each other return the focus to the page (always rendered: %s)',
  async stay => {
    const Page = () => {
      const [step, setStep] = useState(0)
      const dialog = (own: number, children: ReactNode) =>
        (stay || step === own) && (
          <DialogRoot key={own} open={step === own} onOpenChange={isOpen => isOpen || setStep(0)}>
            <DialogContent>
              <button onClick={() => setStep(own + 1)}>Next</button>
              {children}
            </DialogContent>
          </DialogRoot>
        )
      return (
        <>
          <button onClick={() => setStep(1)}>Start</button>
          {dialog(1, null)}
          {dialog(2, <input autoFocus />)}
        </>
      )
    }
    render(<Page />)
    await userEvent.click(button('Start'))
    await userEvent.click(button('Next'))
    await expect.element(page.getByRole('textbox')).toHaveFocus()
    await userEvent.keyboard('{Escape}')
    await expect.element(button('Start')).toHaveFocus()
  },
)

test('where the trigger has gone, its neighbour gets the focus', async () => {
  const Page = () => {
    const [names, setNames] = useState(['one', 'two', 'three'])
    return names.map(name => (
      <div key={name}>
        <DialogRoot>
          <DialogTrigger>{name}</DialogTrigger>
          <DialogContent>
            <button onClick={() => setNames(names.filter(other => other !== name))}>Remove {name}</button>
          </DialogContent>
        </DialogRoot>
      </div>
    ))
  }
  render(<Page />)
  await userEvent.click(button('two'))
  await userEvent.click(button('Remove two'))
  await expect.element(button('three')).toHaveFocus()
  await userEvent.click(button('three'))
  await userEvent.click(button('Remove three'))
  await expect.element(button('one')).toHaveFocus()
})

test('after a press on plain text focus returns once the button is up', async () => {
  render(
    <>
      <PopoverRoot>
        <PopoverTrigger>Open</PopoverTrigger>
        <PopoverContent>
          <button>Inside</button>
        </PopoverContent>
      </PopoverRoot>
      <p style={{ marginTop: 200 }}>Text</p>
    </>,
  )
  await userEvent.click(button('Open'))
  await expect.element(button('Inside')).toHaveFocus()
  const text = centerOf(page.getByText('Text').element())
  await mouse.down(text)
  await expect.element(button('Inside')).not.toBeInTheDocument()
  expect(document.activeElement).toBe(document.body)
  await mouse.up(text)
  await expect.element(button('Open')).toHaveFocus()
})

test('a popover stays above the dialog that it was opened from when that is rendered anew', async () => {
  const controller = createController<PopupApi>()
  const Page = ({ version }: { readonly version: number }) => (
    <>
      <DialogRoot defaultOpen>
        <DialogContent key={version}>
          <PopoverTrigger controller={controller}>Open</PopoverTrigger>
        </DialogContent>
      </DialogRoot>
      <PopoverRoot controller={controller}>
        <PopoverContent>
          <button>Inside</button>
        </PopoverContent>
      </PopoverRoot>
    </>
  )
  const { rerender } = render(<Page version={1} />)
  await userEvent.click(button('Open'))
  await expect.element(button('Inside')).toHaveFocus()
  rerender(<Page version={2} />)
  await expect.element(button('Open')).toBeVisible()
  await expect.element(button('Inside')).toHaveFocus()
  await userEvent.click(button('Inside'))
  await userEvent.keyboard('{Escape}')
  await expect.element(button('Inside')).not.toBeInTheDocument()
  await expect.element(button('Open')).toHaveFocus()
})

test('popups stay open, and keep the focus, while the page sorts the list that they belong to', async () => {
  const Page = ({ names }: { readonly names: readonly string[] }) =>
    names.map(name => (
      <div key={name}>
        <DialogRoot>
          <DialogTrigger>{name}</DialogTrigger>
          <DialogContent>
            <PopoverRoot>
              <PopoverTrigger>More</PopoverTrigger>
              <PopoverContent>
                <button>Inside</button>
                <input />
              </PopoverContent>
            </PopoverRoot>
          </DialogContent>
        </DialogRoot>
      </div>
    ))
  const { rerender } = render(<Page names={['one', 'two']} />)
  await userEvent.click(button('one'))
  await userEvent.click(button('More'))
  await userEvent.click(page.getByRole('textbox'))
  rerender(<Page names={['two', 'one']} />)
  await expect.element(page.getByRole('textbox')).toHaveFocus()
  await userEvent.click(button('Inside'))
  await userEvent.keyboard('{Escape}{Escape}')
  await expect.element(button('one')).toHaveFocus()
})

test('a popover may open again as soon as the focus returns', async () => {
  const controller = createController<PopupApi>()
  const changes: boolean[] = []
  render(
    <>
      <input onFocus={() => controller.setOpen(true)} />
      <PopoverRoot controller={controller} onOpenChange={open => changes.push(open)}>
        <PopoverContent>
          <button>Inside</button>
        </PopoverContent>
      </PopoverRoot>
    </>,
  )
  await userEvent.keyboard('{Tab}')
  await expect.element(button('Inside')).toHaveFocus()
  await userEvent.keyboard('{Escape}')
  await expect.poll(() => changes).toEqual([true, false, true])
  await new Promise(resolve => setTimeout(resolve, 50))
  await expect.element(button('Inside')).toHaveFocus()
})

test('Tab leads through a popover as if it stood after its trigger', async () => {
  const reasons: string[] = []
  render(
    <>
      <PopoverRoot onOpenChange={(_, { reason }) => reasons.push(reason)}>
        <PopoverTrigger>Open</PopoverTrigger>
        <PopoverContent>
          <button>First</button>
          <button>Last</button>
        </PopoverContent>
      </PopoverRoot>
      <button>After</button>
    </>,
  )
  await userEvent.click(button('Open'))
  await expect.element(button('First')).toHaveFocus()
  await userEvent.keyboard('{Shift>}{Tab}{/Shift}')
  await expect.element(button('Open')).toHaveFocus()
  await userEvent.keyboard('{Tab}{Tab}')
  await expect.element(button('Last')).toHaveFocus()
  await userEvent.keyboard('{Tab}')
  await expect.element(button('After')).toHaveFocus()
  expect(reasons).toEqual(['trigger-press', 'focus-out'])
})

test('Tab in a dialog follows the tab indexes and the groups of radio buttons', async () => {
  render(
    <DialogRoot defaultOpen>
      <DialogContent>
        <button tabIndex={2}>2</button>
        <button>rest</button>
        <button tabIndex={1}>1</button>
        <input type="radio" name="a" />
        <input type="radio" name="a" defaultChecked />
      </DialogContent>
    </DialogRoot>,
  )
  await expect.poll(() => document.activeElement?.textContent).toBe('2')
  const visited: unknown[] = []
  for (let step = 0; step < 5; step++) {
    await userEvent.keyboard('{Tab}')
    const focused = document.activeElement
    visited.push(focused instanceof HTMLInputElement ? focused.checked : focused?.textContent)
  }
  expect(visited).toEqual(['rest', true, '1', '2', 'rest'])
})

test('Tab stays in a dialog also where the element with the focus has gone', async () => {
  const Page = () => {
    const [isShown, setShown] = useState(true)
    return (
      <>
        <DialogRoot defaultOpen modal="trap-focus">
          <DialogContent>
            <TooltipRoot>
              <TooltipTrigger>Stay</TooltipTrigger>
              <TooltipContent>Above</TooltipContent>
            </TooltipRoot>
            {isShown && <button onClick={() => setShown(false)}>Remove</button>}
          </DialogContent>
        </DialogRoot>
        <button>Below</button>
      </>
    )
  }
  render(<Page />)
  await userEvent.click(button('Remove'))
  await userEvent.hover(button('Stay'))
  await expect.element(page.getByText('Above')).toBeVisible()
  await userEvent.keyboard('{Tab}')
  await expect.element(button('Stay')).toHaveFocus()
})
