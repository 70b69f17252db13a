import { useState } from 'react'
import { afterEach, beforeEach, expect, test } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { mouse } from '#kit/behaviours/testing/pointer.ts'
import { ButtonRoot } from '#kit/controls/button/button-root.tsx'
import { MenuContent } from '#kit/menus/menu/menu-content.tsx'
import { MenuContextTrigger, MenuItem } from '#kit/menus/menu/menu-parts.tsx'
import { MenuRoot } from '#kit/menus/menu/menu-root.tsx'
import { DialogContent, DialogRoot, DialogTrigger } from '#kit/overlays/dialog/dialog-parts.tsx'
import { render } from '#src/lib/testing/render.tsx'
import { watchLostFocus } from './lost-focus.ts'

const button = (name: string) => page.getByRole('button', { name })

let end: () => void
beforeEach(() => {
  end = watchLostFocus(document, scope => scope.querySelector<HTMLElement>('textarea'))
})
afterEach(() => end())

test('what stands nearest gets the focus of what goes away, and the home of the place before it leaves that', async () => {
  const Page = () => {
    const [names, setNames] = useState(['one', 'two'])
    return (
      <>
        <button>Before</button>
        <section>
          <div>
            {names.map(name => (
              <p key={name}>
                <button onClick={() => setNames(names.filter(other => other !== name))}>{name}</button>
              </p>
            ))}
          </div>
          <button>Beside</button>
          <textarea />
        </section>
      </>
    )
  }
  render(<Page />)
  await userEvent.click(button('one'))
  await expect.element(button('two')).toHaveFocus()
  await userEvent.keyboard('{Enter}')
  await expect.element(page.getByRole('textbox')).toHaveFocus()
})

test('what is shown in the place of what has gone comes before the rest, also while it is still loading', async () => {
  const Page = ({ step }: { readonly step: 'list' | 'loading' | 'entry' }) => (
    <section>
      <button>Tab</button>
      <div>
        <h2>Memory</h2>
        {step === 'list' && <button>Row</button>}
        {step === 'entry' && (
          <p>
            <button>Back</button>
          </p>
        )}
        {step !== 'loading' && <button>Remove</button>}
      </div>
      <button>Close</button>
    </section>
  )
  const { rerender } = render(<Page step="list" />)
  await userEvent.click(button('Row'))
  rerender(<Page step="entry" />)
  await expect.element(button('Back')).toHaveFocus()
  rerender(<Page step="loading" />)
  await expect.element(button('Tab')).toHaveFocus()
})

test('a field that is disabled while it is saved gets the focus back; one that goes with it hands it on', async () => {
  const Page = ({ step }: { readonly step: 'writing' | 'saving' | 'saved' }) => (
    <div>
      {step !== 'saved' && <input disabled={step === 'saving'} />}
      <button>Next</button>
    </div>
  )
  const { rerender } = render(<Page step="writing" />)
  await userEvent.click(page.getByRole('textbox'))
  rerender(<Page step="saving" />)
  await expect.poll(() => document.activeElement).toBe(document.body)
  rerender(<Page step="writing" />)
  await expect.element(page.getByRole('textbox')).toHaveFocus()
  rerender(<Page step="saving" />)
  await expect.poll(() => document.activeElement).toBe(document.body)
  rerender(<Page step="saved" />)
  await expect.element(button('Next')).toHaveFocus()
})

test('a field beside it gets no keys that were meant for what has gone', async () => {
  const Page = ({ isThere }: { readonly isThere: boolean }) => (
    <section>
      <input aria-label="Instructions" />
      {isThere && <button>Add</button>}
      <input aria-label="Search" />
      <button role="combobox" aria-expanded={false} aria-controls="owners">
        Owner
      </button>
      <button>Close</button>
    </section>
  )
  const { rerender } = render(<Page isThere />)
  await userEvent.click(button('Add'))
  rerender(<Page isThere={false} />)
  await expect.element(button('Close')).toHaveFocus()
})

test('a press beside an element takes its focus for good', async () => {
  render(
    <>
      <button>One</button>
      <p>Text</p>
    </>,
  )
  await userEvent.click(button('One'))
  await userEvent.click(page.getByText('Text'))
  await new Promise(resolve => setTimeout(resolve, 100))
  expect(document.activeElement).toBe(document.body)
})

test('a button keeps the focus while it is disabled, and can’t be reached after that', async () => {
  const Page = () => {
    const [isSaved, setSaved] = useState(false)
    return (
      <>
        <ButtonRoot disabled={isSaved} onClick={() => setSaved(true)}>
          Save
        </ButtonRoot>
        <button>Next</button>
      </>
    )
  }
  render(<Page />)
  await userEvent.click(button('Save'))
  await expect.element(button('Save')).toHaveAttribute('aria-disabled', 'true')
  await expect.element(button('Save')).toHaveFocus()
  await userEvent.keyboard('{Tab}')
  await expect.element(button('Next')).toHaveFocus()
  await userEvent.keyboard('{Shift>}{Tab}{/Shift}')
  await expect.element(button('Save')).not.toHaveFocus()
})

test('a dialog whose opener is gone by the time it closes leaves the keys to the home, too', async () => {
  const Page = () => {
    const [isDone, setDone] = useState(false)
    return (
      <section>
        <DialogRoot>
          {!isDone && <DialogTrigger>Begin</DialogTrigger>}
          <DialogContent>
            <button onClick={() => setDone(true)}>Do it</button>
          </DialogContent>
        </DialogRoot>
        <button>Beside</button>
        <textarea />
      </section>
    )
  }
  render(<Page />)
  await userEvent.click(button('Begin'))
  await userEvent.click(button('Do it'))
  await userEvent.keyboard('{Escape}')
  await expect.element(page.getByRole('textbox')).toHaveFocus()
})

test('a press beside a context menu leaves the focus where that was opened', async () => {
  render(
    <>
      <MenuRoot>
        <MenuContextTrigger>
          <button>One</button>
        </MenuContextTrigger>
        <MenuContent>
          <MenuItem>Copy</MenuItem>
        </MenuContent>
      </MenuRoot>
      <button>Next</button>
    </>,
  )
  await userEvent.click(button('One'), { button: 'right' })
  await expect.element(page.getByRole('menu')).toHaveFocus()
  await mouse.click([400, 400])
  await expect.element(button('One')).toHaveFocus()
})
