import type { ReactNode } from 'react'
import { beforeEach, expect, test } from 'vitest'
import { cdp, page, userEvent } from 'vitest/browser'
import { DialogContent, DialogRoot } from '#kit/overlays/dialog/dialog-parts.tsx'
import { render } from '#src/lib/testing/render.tsx'
import { stepOutside } from '#src/lib/steps.ts'
import { arriveAt, awaitFirstPlace, reachFirstPlace, writesTo } from './arrival.ts'
import { ComingDialog } from './coming-dialog.tsx'
import { getDraft, setDraft } from './drafts/drafts.ts'
import { useText } from './drafts/use-text.ts'

beforeEach(() => ['c1', 'c2'].forEach(place => setDraft(place, '')))

function Field({ place }: { readonly place: string }) {
  const { text, write } = useText(place)
  return (
    <form {...writesTo(place)}>
      <textarea aria-label={place} value={text} onChange={event => write(event.target.value)} />
    </form>
  )
}

const open = (...places: readonly string[]) => (
  <>
    <button>Open</button>
    {places.map(place => (
      <Field key={place} place={place} />
    ))}
  </>
)
const field = (place: string) => page.getByRole('textbox', { name: place })
const compose = (text: string) =>
  cdp().send('Input.imeSetComposition', { text, selectionStart: text.length, selectionEnd: text.length })

test('what is written before the field is there stands behind its draft, and isn’t sent with it', async () => {
  setDraft('c1', 'Oh,')
  const { rerender } = render(open())
  await userEvent.click(page.getByRole('button'))
  arriveAt('c1')
  await userEvent.keyboard('yoo{Backspace}u{Enter}caf')
  await compose('´')
  rerender(open('c1', 'c2'))
  await new Promise(requestAnimationFrame)
  await cdp().send('Input.insertText', { text: 'é' })
  await expect.element(field('c1')).toHaveFocus()
  await userEvent.keyboard('!')
  await expect.element(field('c1')).toHaveValue('Oh, you café!')
})

test('Enter, arrows and pasted files do in the field what they would have done there', async () => {
  const done: string[] = []
  const { rerender } = render(open())
  await userEvent.click(page.getByRole('button'))
  arriveAt('c1')
  await userEvent.keyboard('One{Enter}Tw{ArrowLeft}h{Home}')
  const clipboardData = new DataTransfer()
  clipboardData.items.add(new File([''], 'boat.png'))
  document.activeElement?.dispatchEvent(new ClipboardEvent('paste', { clipboardData, cancelable: true }))
  await userEvent.keyboard('ree{Home}Th')
  rerender(
    <div
      onKeyDown={event => {
        if (event.key !== 'Enter') return
        event.preventDefault()
        done.push(`sent ${(event.target as HTMLTextAreaElement).value}`)
        setDraft('c1', '')
      }}
      onPaste={({ clipboardData: { files } }) => done.push(`pasted ${files[0]?.name}`)}
    >
      {open('c1')}
    </div>,
  )
  await userEvent.keyboard('!')
  await expect.element(field('c1')).toHaveValue('ThwTh!ree')
  expect(done).toEqual(['sent One', 'pasted boat.png'])
})

test('what is written for a place stays there when somebody goes on to the next', async () => {
  const { rerender } = render(open())
  await userEvent.click(page.getByRole('button'))
  await userEvent.keyboard('{Alt>}{ArrowDown}{/Alt}')
  arriveAt('c1')
  await userEvent.keyboard('For one')
  await userEvent.keyboard('{Alt>}{ArrowDown}{/Alt}')
  arriveAt('c2')
  await userEvent.keyboard('For two')
  rerender(open('c1', 'c2'))
  await expect.element(field('c2')).toHaveValue('For two')
  expect(getDraft('c1')).toBe('For one')
})

test('what is pressed before the first place of a start is there does its work then, but sends nothing', async () => {
  const pressed: string[] = []
  const { rerender } = render(open())
  stepOutside()
  awaitFirstPlace([{ key: 'H', code: 'KeyH', altKey: false, ctrlKey: false, metaKey: false, shiftKey: true }])
  await userEvent.keyboard('i{Control>}k{/Control}{Enter}')
  reachFirstPlace('c1')
  rerender(<div onKeyDown={({ key }) => void pressed.push(key)}>{open('c1')}</div>)
  await expect.element(field('c1')).toHaveValue('Hi')
  await userEvent.keyboard('!')
  expect(pressed).toEqual(['k', '!'])
})

test('a field that has the focus already keeps it, whatever the next frame does', async () => {
  const { rerender } = render(open())
  await userEvent.click(page.getByRole('button'))
  arriveAt('c1')
  await userEvent.keyboard('He')
  rerender(open('c1'))
  const opened = field('c1').element() as HTMLTextAreaElement
  opened.focus()
  await Promise.resolve()
  expect([document.activeElement, opened.value]).toEqual([opened, 'He'])
})

test('what is written while a server is made goes to the channel that it leads on to', async () => {
  const { rerender } = render(<div role="dialog">{open()}</div>)
  await userEvent.click(page.getByRole('button'))
  arriveAt(Promise.resolve('s1'))
  await userEvent.keyboard('Hel')
  rerender(open())
  await Promise.resolve()
  expect(document.activeElement).toMatchObject({ value: 'Hel' }) // no key comes between
  await userEvent.keyboard('lo')
  arriveAt('c1', 's1')
  rerender(open('c1'))
  await expect.element(field('c1')).toHaveValue('Hello')
})

test('whoever writes is led nowhere, and goes on with their text when its field is gone', async () => {
  const { rerender } = render(open('c1'))
  await userEvent.type(field('c1'), 'Half a ')
  arriveAt('c2')
  rerender(open('c2'))
  await userEvent.keyboard('sentence ')
  await expect.element(field('c2')).not.toHaveFocus()
  rerender(open('c1', 'c2'))
  await expect.element(field('c1')).toHaveFocus()
  await userEvent.keyboard('more{Enter}')
  arriveAt('c2')
  await expect.element(field('c2')).toHaveFocus()
  expect([getDraft('c1').trim(), getDraft('c2')]).toEqual(['Half a sentence more', ''])
  await userEvent.keyboard('?')
  stepOutside()
  arriveAt('c1')
  await expect.element(field('c1')).toHaveFocus()
})

test('what is typed on the way to a place that takes no text is kept nowhere', async () => {
  const { rerender } = render(open())
  await userEvent.click(page.getByRole('button'))
  arriveAt('c1')
  await userEvent.keyboard('Hi')
  rerender(
    <>
      <button>Open</button>
      <p {...writesTo('c1')}>Read only</p>
    </>,
  )
  await expect.element(page.getByRole('button')).toHaveFocus()
  expect(getDraft('c1')).toBe('')
})

test('whoever goes elsewhere gets the focus back, and their text waits', async () => {
  const { rerender } = render(open())
  await userEvent.click(page.getByRole('button'))
  const made = Promise.withResolvers<string>()
  arriveAt(made.promise)
  await userEvent.keyboard('Hi{Escape}')
  await expect.element(page.getByRole('button')).toHaveFocus()
  made.resolve('c1')
  rerender(open('c1'))
  await expect.element(field('c1')).toHaveValue('Hi')
  await expect.element(field('c1')).not.toHaveFocus()
})

test('what is written for a place that couldn’t be made is there when it can', async () => {
  const dialog = (isBusy: boolean) => (
    <div role="dialog">
      <button disabled={isBusy}>Create</button>
      <button>Close</button>
    </div>
  )
  const { rerender } = render(dialog(false))
  const button = page.getByRole('button', { name: 'Create' })
  await userEvent.click(button)
  const refused = Promise.withResolvers<string>()
  arriveAt(refused.promise)
  rerender(dialog(true))
  await userEvent.keyboard('Hi')
  refused.reject(new Error('No room'))
  await new Promise(requestAnimationFrame)
  rerender(dialog(false))
  await expect.element(button).toHaveFocus()
  await userEvent.keyboard('{Enter}')
  arriveAt(Promise.resolve('c1'))
  rerender(open('c1'))
  await expect.element(field('c1')).toHaveValue('Hi')
})

test('what is written for a dialog that is still coming stands in its field, and its opener gets the focus back', async () => {
  const show = (dialog?: ReactNode) => (
    <>
      <button>Open</button>
      {dialog}
    </>
  )
  const { rerender } = render(show())
  await userEvent.click(page.getByRole('button'))
  rerender(show(<ComingDialog />))
  await userEvent.keyboard('Rope store')
  rerender(
    show(
      <DialogRoot open>
        <DialogContent>
          <input defaultValue="My project" />
        </DialogContent>
      </DialogRoot>,
    ),
  )
  await expect.element(page.getByRole('textbox')).toHaveValue('Rope store')
  rerender(show())
  await expect.element(page.getByRole('button')).toHaveFocus()
})

test('a popup whose content is still coming keeps the focus: it would close', async () => {
  const show = (isComing: boolean) => (
    <>
      <button>Open</button>
      <div role="dialog" aria-label="Emoji" tabIndex={-1}>
        {isComing && <ComingDialog />}
      </div>
    </>
  )
  const { rerender } = render(show(false))
  await userEvent.click(page.getByRole('button'))
  rerender(show(true))
  const popup = page.getByRole('dialog')
  ;(popup.element() as HTMLElement).focus()
  await expect.element(popup.getByRole('textbox', { name: 'Opening…' })).toHaveFocus()
  rerender(show(false))
  await expect.element(popup).toHaveFocus()
})

test('a field that is gone holds nobody who is led on', async () => {
  const { rerender } = render(<input />)
  await userEvent.type(page.getByRole('textbox'), 'Hi')
  rerender(open('c1'))
  arriveAt('c1')
  await expect.element(field('c1')).toHaveFocus()
})
