import { beforeEach, expect, test, vi } from 'vitest'
import { cdp, page, userEvent } from 'vitest/browser'
import { createSessionState } from '#src/backend/session-state.ts'
import { render } from '#src/lib/testing/render.tsx'
import { stepOutside } from '#src/lib/steps.ts'
import { arriveAt, awaitPlace, endArrival, writesBelow, writesTo } from './arrival.ts'
import { getDraft, setDraft, shownIn, textIn } from './drafts/drafts.ts'
import { useText } from './drafts/use-text.ts'

beforeEach(() => {
  endArrival()
  stepOutside()
  for (const place of ['c1', 'c2', SAVED]) setDraft(place, '')
})

/** Its field begins with a text that is saved already. */
const SAVED = textIn('c1', 'edit:m1')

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

test('what is typed before the field is there goes on its draft, and in the field', async () => {
  setDraft('c1', 'Oh, ')
  const { rerender } = render(open())
  await userEvent.click(page.getByRole('button'))
  arriveAt('c1')
  for (const key of ['HangulMode', 'AudioVolumeUp'])
    await cdp().send('Input.dispatchKeyEvent', { type: 'rawKeyDown', key })
  await userEvent.keyboard('{Enter}yoo{Backspace}u{Enter}at the caf')
  expect(getDraft('c1')).toBe('Oh, you\nat the caf')
  await compose('´')
  rerender(open('c1', 'c2'))
  await new Promise(requestAnimationFrame)
  await cdp().send('Input.insertText', { text: 'é' })
  await expect.element(field('c1')).toHaveFocus()
  await userEvent.keyboard('!')
  await expect.element(field('c1')).toHaveValue('Oh, you\nat the café!')
})

test('whoever has pressed something in the pane of a place goes on writing in its field', async () => {
  const press = vi.fn()
  render(
    <div {...writesBelow('c1')}>
      <p>Any news?</p>
      <button onClick={press}>Like</button>
      <button onKeyDown={event => event.key === '1' && event.preventDefault()}>Vote</button>
      <div role="menu">
        <button>Copy</button>
      </div>
      {open('c1')}
      <div {...writesTo('c2')}>
        <button>Cancel</button>
        <textarea aria-label="Edit" />
      </div>
    </div>,
  )
  for (const name of ['Copy', 'Vote', 'Like']) {
    await userEvent.click(page.getByRole('button', { name }))
    await userEvent.keyboard('1')
  }
  await userEvent.keyboard('00 thanks')
  await expect.element(field('c1')).toHaveValue('100 thanks')
  expect(press).toHaveBeenCalledOnce()
  await userEvent.click(page.getByText('Any news?'))
  await userEvent.keyboard('!')
  await expect.element(field('c1')).toHaveValue('100 thanks!')
  await userEvent.click(page.getByRole('button', { name: 'Cancel' }))
  await userEvent.keyboard('Later')
  await expect.element(field('Edit')).toHaveValue('Later')
})

test.each(['region', 'dialog'])(
  'a press on plain words in a %s that takes the focus leads to their field',
  async role => {
    render(
      <section role={role} aria-label="Work" tabIndex={-1}>
        <p>Due today</p>
        <div {...writesBelow('c1')}>
          <p>Any news?</p>
          {open('c1')}
        </div>
      </section>,
    )
    await userEvent.click(page.getByText('Due today'))
    await userEvent.keyboard('No')
    await userEvent.click(page.getByText('Any news?'))
    await userEvent.keyboard('Yes')
    await expect.element(field('c1')).toHaveValue('Yes')
  },
)

test('an input method begins its word in the field', async () => {
  render(<div {...writesBelow('c1')}>{open('c1')}</div>)
  await userEvent.click(page.getByRole('button'))
  await cdp().send('Input.dispatchKeyEvent', { type: 'rawKeyDown', key: 'Process', windowsVirtualKeyCode: 229 })
  await compose('に')
  await cdp().send('Input.insertText', { text: '日本' })
  await expect.element(field('c1')).toHaveValue('日本')
})

test.each(['{Control>}k{/Control}', '{Meta>}k{/Meta}', '{Control>}f{/Control}'])(
  'what is typed after %s goes to no field, until the person does something else',
  async keys => {
    const { rerender } = render(open())
    awaitPlace()
    await userEvent.keyboard(keys)
    arriveAt('c1')
    await userEvent.keyboard('help{Enter}')
    arriveAt('c1')
    rerender(open('c1'))
    await userEvent.keyboard('me')
    await expect.element(field('c1')).toHaveValue('')
    await userEvent.click(page.getByRole('button'))
    arriveAt('c1')
    await expect.element(field('c1')).toHaveFocus()
  },
)

test('a field that is hidden on the way to it takes nothing', async () => {
  const page = (shown: readonly string[]) => (
    <div hidden inert>
      {open(...shown)}
    </div>
  )
  const { rerender } = render(page([]))
  arriveAt('c1')
  rerender(page(['c1']))
  await new Promise(requestAnimationFrame)
  await userEvent.keyboard('Hi')
  expect(getDraft('c1')).toBe('')
})

test('a field below a dialog that closes gets the focus as soon as the page can be used', async () => {
  const Page = ({ isClosed }: { readonly isClosed: boolean }) => (
    <div inert={!isClosed}>
      <button>Set up</button>
      <Field place="c1" />
    </div>
  )
  const { rerender } = render(<Page isClosed={false} />)
  arriveAt('c1')
  rerender(<Page isClosed />)
  page.getByRole('button').element().focus() // where the dialog was opened
  await expect.element(field('c1')).toHaveFocus()
})

test('what is typed for a place stays there when somebody goes on to the next', async () => {
  const { rerender } = render(open())
  for (const [place, text] of [
    ['c1', 'For one'],
    ['c2', 'For two'],
  ] as const) {
    await userEvent.keyboard('{Alt>}{ArrowDown}{/Alt}')
    arriveAt(place)
    await userEvent.keyboard(text)
  }
  rerender(open('c1', 'c2'))
  await expect.element(field('c2')).toHaveFocus()
  expect(['c1', 'c2'].map(getDraft)).toEqual(['For one', 'For two'])
})

test('a text that was saved before only gets the focus', async () => {
  const { rerender } = render(open())
  await userEvent.click(page.getByRole('button'))
  arriveAt(SAVED)
  await userEvent.keyboard('x')
  rerender(open(SAVED))
  await expect.element(field(SAVED)).toHaveFocus()
  await expect.element(field(SAVED)).toHaveValue('')
})

test('what is typed while a place is made stands in its field, with its address', async () => {
  const { rerender } = render(<div role="dialog">{open()}</div>)
  await userEvent.click(page.getByRole('button'))
  const made = Promise.withResolvers<string>()
  arriveAt(made.promise)
  await userEvent.keyboard('Hel')
  made.resolve('c1')
  await made.promise
  location.hash = '#/channels/s1/c1'
  rerender(open())
  await userEvent.keyboard('lo')
  rerender(open('c1'))
  await expect.element(field('c1')).toHaveFocus()
  await expect.element(field('c1')).toHaveValue('Hello')
  expect(shownIn('c1')[0]?.path).toContain('c1')
})

test('whoever goes elsewhere gets the focus back, and their text waits in the place that was being made', async () => {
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

test.each([
  { what: 'couldn’t be made', end: () => arriveAt(Promise.reject(new Error('No room'))) },
  { what: 'takes no text', end: () => arriveAt('closed') },
])('the focus goes back when the place $what', async ({ end }) => {
  render(
    <>
      <button>Open</button>
      <p {...writesTo('closed')}>Read only</p>
    </>,
  )
  await userEvent.click(page.getByRole('button'))
  end()
  await expect.element(page.getByRole('button')).toHaveFocus()
})

test('a field that was disabled meanwhile gets the focus back when the place couldn’t be made', async () => {
  const form = (isBusy: boolean) => <input aria-label="Name" disabled={isBusy} />
  const { rerender } = render(form(false))
  const name = page.getByRole('textbox', { name: 'Name' })
  await userEvent.click(name)
  const made = Promise.withResolvers<string>()
  arriveAt(made.promise)
  rerender(form(true))
  made.reject(new Error('No room'))
  await made.promise.catch(() => rerender(form(false)))
  await expect.element(name).toHaveFocus()
})

test('what is typed at a first start, when nobody is remembered, waits', async () => {
  const session = createSessionState()
  session.announce('remembering')
  awaitPlace()
  await userEvent.keyboard('Hi')
  session.setPerson(undefined)
  session.announce('undecided')
  arriveAt('c1')
  expect(getDraft('c1')).toBe('Hi')
})

test('what is typed at a start waits for the first place, and is dropped when a sign-in comes', async () => {
  const session = createSessionState()
  const { rerender } = render(open())
  for (const { isSignedIn, text } of [
    { isSignedIn: false, text: '' },
    { isSignedIn: true, text: 'Hi' },
  ]) {
    awaitPlace()
    await userEvent.keyboard('Hi')
    if (!isSignedIn) session.announce('signed-out')
    arriveAt('c1')
    expect(getDraft('c1')).toBe(text)
  }
  rerender(open('c1'))
  await expect.element(field('c1')).toHaveFocus()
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
  await userEvent.keyboard('more')
  expect(['c1', 'c2'].map(getDraft)).toEqual(['Half a sentence more', ''])
})
