import '#design/sheets.css'
import { type SubmitEvent, useState } from 'react'
import { expect, onTestFinished, test } from 'vitest'
import { commands, page, userEvent } from 'vitest/browser'
import { checkExamples } from '#design/testing/check-examples.tsx'
import { keepPressesAimed } from '#kit/behaviours/aimed-presses.ts'
import { finger, mouse } from '#kit/behaviours/testing/pointer.ts'
import { captureUi } from '#src/agent/following/page-view.ts'
import { render } from '#src/lib/testing/render.tsx'
import { AutoGrowTextarea } from './auto-grow-textarea.tsx'
import { ComposerDock } from './composer-dock.tsx'
import { ComposerCount, ComposerForm, ComposerSendButton, ComposerStopButton } from './composer-frame.tsx'
import * as composerParts from './composer-parts.examples.tsx'
import { SwipeReplyRoot, SwipeReplyRow } from './swipe-reply-row.tsx'
import { withNameParam } from './with-name-param.ts'

test('everybody can use the parts in each of their states', () => checkExamples(composerParts))

test('the count shows near the limit', () => {
  const count = (length: number) => render(<ComposerCount length={length} max={4000} />).host.textContent
  expect([count(3500), count(3501)]).toEqual(['', '3501/4000'])
})

test('a double press on Send doesn’t stop what it began, and leads back to the field', async () => {
  const done: string[] = []
  const Composer = () => {
    const [isWorking, setWorking] = useState(false)
    const send = (event: SubmitEvent) => {
      event.preventDefault()
      done.push('send')
      setWorking(true)
    }
    return (
      <ComposerForm onSubmit={send}>
        <AutoGrowTextarea variant="plain" rows={1} aria-label="Text" />
        {isWorking ? <ComposerStopButton onClick={() => done.push('stop')} /> : <ComposerSendButton />}
      </ComposerForm>
    )
  }
  onTestFinished(keepPressesAimed())
  render(<Composer />)
  await userEvent.dblClick(page.getByRole('button', { name: 'Send' }))
  await expect.element(page.getByRole('button', { name: 'Stop' })).toBeVisible()
  await expect.element(page.getByRole('textbox')).toHaveFocus()
  expect(done).toEqual(['send'])
})

test('a press on Send leaves the user the field while there is nothing to send', async () => {
  render(
    <ComposerForm>
      <AutoGrowTextarea variant="plain" rows={1} aria-label="Text" />
      <ComposerSendButton disabled />
    </ComposerForm>,
  )
  await userEvent.click(page.getByRole('textbox'))
  await userEvent.click(page.getByRole('button', { name: 'Send' }), { force: true })
  await expect.element(page.getByRole('textbox')).toHaveFocus()
})

test('a text field grows to its greatest height and shrinks again', async () => {
  render(<AutoGrowTextarea variant="plain" rows={1} aria-label="Text" style={{ maxHeight: 100 }} />)
  const field = page.getByLabelText('Text')
  const height = () => field.element().getBoundingClientRect().height
  const oneLine = height()
  await userEvent.fill(field, 'a\nb')
  expect(height()).toBeGreaterThan(oneLine)
  await userEvent.fill(field, 'a\n'.repeat(20))
  expect([height(), field.element().scrollHeight > 200]).toEqual([100, true])
  await userEvent.fill(field, '')
  expect(height()).toBe(oneLine)
})

test('the pane knows how high its composer is, and how wide its scroll bar', async () => {
  const pane = (list: string | undefined, height: number) => (
    <div data-testid="pane" style={{ height: 300, position: 'relative' }}>
      {list && (
        <div key={list} role="log" style={{ height: 100, overflowY: 'scroll', scrollbarGutter: 'stable' }}>
          {list}
        </div>
      )}
      <ComposerDock style={{ padding: 0 }}>
        <div style={{ height }} />
      </ComposerDock>
    </div>
  )
  const { rerender, host } = render(pane(undefined, 40))
  const style = () => page.getByTestId('pane').element().getAttribute('style')
  expect(style()).toContain('--composer-h: 40px; --scrollbar-w: 0px')
  rerender(pane('messages', 60))
  const list = host.querySelector<HTMLElement>('[role=log]')
  const bar = (list?.offsetWidth ?? 0) - (list?.clientWidth ?? 0)
  await expect.poll(style).toContain(`--composer-h: 60px; --scrollbar-w: ${bar}px`)
  rerender(<div data-testid="pane" style={{ height: 300, position: 'relative' }} />)
  expect(style()).not.toContain('--composer-h')
})

test('messages don’t show behind the composer in the colours of the system either', async () => {
  await commands.media({ forcedColors: 'active' })
  const { host } = render(<ComposerDock />)
  const { backgroundColor } = getComputedStyle(host.firstElementChild ?? host, '::before')
  await commands.media({ forcedColors: null })
  expect(backgroundColor).toBe('rgb(255, 255, 255)')
})

test('a finger that swipes a message far enough answers it; a mouse does not', async () => {
  const replies: string[] = []
  const { host } = render(
    <SwipeReplyRoot onReply={id => replies.push(id)}>
      {['a', 'b'].map(id => (
        <SwipeReplyRow key={id} value={id} disabled={id === 'b'}>
          <div style={{ height: 50 }}>{id}</div>
        </SwipeReplyRow>
      ))}
    </SwipeReplyRoot>,
  )
  host.style.cssText = 'position: fixed; left: 0; top: 0; width: 300px'
  const swipe = async (tool: typeof finger, to: number, y = 25) => {
    await tool.down([50, y])
    await tool.move([65, y])
    await tool.move([to, y])
    await new Promise(resolve => setTimeout(resolve, 60))
    await tool.up()
  }
  const asFinger = { ...finger, down: mouse.down, move: mouse.drag, up: () => mouse.up([200, 25]) }
  await swipe(asFinger, 200)
  await swipe(finger, 200, 75)
  expect(replies).toEqual([])
  await swipe(finger, 200)
  expect(replies).toEqual(['a'])
  await swipe(finger, 110)
  await userEvent.click(page.getByRole('button', { name: 'Reply' }))
  expect(replies).toEqual(['a', 'a'])
})

test('a download has the name of its file', () => {
  expect(withNameParam('', 'a.txt')).toBe('')
  expect(withNameParam('/api/uploads/k?placeId=p', 'a b.txt')).toBe(
    `${location.origin}/api/uploads/k?placeId=p&name=a+b.txt`,
  )
})

test('followers don’t see what isn’t sent yet', () => {
  render(
    <ComposerForm>
      <AutoGrowTextarea variant="plain" aria-label="Message" defaultValue="Half a thought" />
    </ComposerForm>,
  )
  expect(captureUi()).toEqual([])
})
