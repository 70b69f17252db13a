import { beforeEach, expect, test } from 'vitest'
import { userEvent } from 'vitest/browser'
import { render } from '#src/lib/testing/render.tsx'
import { getDraft, setDraft } from './drafts.ts'
import { holdWriting, writeAhead } from './write-ahead.ts'

beforeEach(() => setDraft('c1', ''))

test('what is written before the field is there is its draft, and works no button', async () => {
  const presses: string[] = []
  const { host } = render(
    <>
      <button onClick={() => presses.push('press')}>New chat</button>
      <input />
    </>,
  )
  host.querySelector('button')?.focus()
  const release = holdWriting()
  await userEvent.keyboard('Hi ')
  release('c1')
  const stop = writeAhead('c1')
  await userEvent.keyboard('yoo{Backspace}u{Enter} two')
  expect(presses).toEqual([])
  host.querySelector('input')?.focus()
  await userEvent.keyboard('!')
  host.querySelector('button')?.focus()
  await userEvent.keyboard('{Tab}{Shift>}{Tab}{/Shift} ')
  expect([getDraft('c1'), presses]).toEqual(['Hi you two', ['press']])
  stop()
})
