import { afterEach, expect, test } from 'vitest'
import { userEvent } from 'vitest/browser'
import { render } from './testing/render.tsx'
import { waitHere } from './wait-here.ts'

afterEach(() => history.replaceState(null, '', '#/'))

const at = (name: string) => document.querySelector(`[data-at="${name}"]`) ?? document.body

const steps: Record<string, { readonly from: string; readonly does: () => unknown; readonly isHere: boolean }> = {
  'who does nothing': { from: 'fork', does: () => {}, isHere: true },
  'who presses once more': { from: 'fork', does: () => userEvent.click(at('fork')), isHere: true },
  'who answers a question about it': { from: 'fork', does: () => userEvent.click(at('agree')), isHere: true },
  'who writes elsewhere': { from: 'fork', does: () => userEvent.type(at('composer'), 'on'), isHere: false },
  'who gives up': { from: 'fork', does: () => userEvent.keyboard('{Escape}'), isHere: false },
  'who is led elsewhere': { from: 'fork', does: () => (location.hash = '#/channels/s1'), isHere: false },
  'who opens something beside': { from: 'fork', does: () => (location.hash = '#/?thread=t1'), isHere: true },
  'who goes on in the dialog': { from: 'create', does: () => userEvent.type(at('name'), 'on'), isHere: true },
  'who closes the dialog': {
    from: 'create',
    async does() {
      await userEvent.click(at('cancel'))
      at('dialog').setAttribute('data-closed', '')
    },
    isHere: false,
  },
  'whose dialog closed at the press': {
    from: 'create',
    does: () => at('dialog').setAttribute('data-closed', ''),
    isHere: true,
  },
}

test.for(Object.entries(steps))('%s', async ([, { from, does, isHere }]) => {
  history.replaceState(null, '', '#/')
  const answer = Promise.withResolvers<string>()
  let waiting: ReturnType<typeof waitHere<string>> | undefined
  const ask = () => (waiting ??= waitHere(answer.promise))
  render(
    <>
      <button data-at="fork" onClick={ask} />
      <textarea data-at="composer" />
      <button data-at="agree" data-comes-between="" />
      <div data-at="dialog" role="dialog">
        <input data-at="name" />
        <button data-at="create" onClick={ask} />
        <button data-at="cancel" />
      </div>
    </>,
  )
  await userEvent.click(at(from))
  await does()
  answer.resolve('yes')
  expect(await waiting).toEqual({ answer: 'yes', isHere })
})
