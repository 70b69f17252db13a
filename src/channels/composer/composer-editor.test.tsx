import '#design/sheets.css'
import { useMemo, useState } from 'react'
import { expect, onTestFinished, test, vi } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { createTokenInputController } from '#kit/text-entry/token-input/token-input-parts.tsx'
import { watchUi } from '#src/agent/following/page-view.ts'
import { render } from '#src/lib/testing/render.tsx'
import type { Mentionable } from '../message-view/view-composer.ts'
import { ComposerEditor } from './composer-editor.tsx'
import { composerTriggers, type Suggestion } from './composer-triggers.ts'

const ann: Mentionable = { id: 'u1', name: 'Ann' }
const ANN = '[@Ann](person:u1)'

type Opened = { readonly text?: string; readonly people?: readonly Mentionable[]; readonly maxLength?: number }

function openEditor({ text: first = '', people = [ann, { id: 'u2', name: 'Ann Lee' }], maxLength }: Opened = {}) {
  const input = createTokenInputController()
  const state = { text: first, set: (_text: string) => {} }
  const onChoose = vi.fn<(suggestion: Suggestion) => boolean>(() => false)
  const onSubmit = vi.fn()
  function Composer({ mentionables }: { readonly mentionables: readonly Mentionable[] }) {
    const [text, setText] = useState(first)
    const triggers = useMemo(
      () => composerTriggers({ mentionables, references: {}, customEmoji: [{ id: 'e', name: 'apple', url: '' }] }),
      [mentionables],
    )
    Object.assign(state, { text, set: setText })
    const rest = { triggers, maxLength, onChoose, onSubmit, controller: input }
    return <ComposerEditor aria-label="Message" text={text} onTextChange={setText} {...rest} />
  }
  const { rerender } = render(<Composer mentionables={people} />)
  return {
    input,
    state,
    onChoose,
    onSubmit,
    meet: (mentionables: readonly Mentionable[]) => rerender(<Composer mentionables={mentionables} />),
    type: async (keys: string) => {
      input.focus()
      await userEvent.keyboard(keys)
      return state.text
    },
  }
}
const options = () => Array.from(document.querySelectorAll('[role=option]'), option => option.textContent)

test('a chosen person becomes a chip, and a link in the text', async () => {
  const { type, state, onSubmit } = openEditor()
  await type('Hi @')
  await expect.poll(options).toEqual(['herePeople online now', 'Ann', 'Ann Lee'])
  await userEvent.keyboard('{Escape}')
  await userEvent.keyboard('{Backspace}@a{Enter}')
  expect(await type('x')).toBe(`Hi ${ANN} x`)
  expect(page.getByRole('textbox').element().querySelector('[data-slot=reference]')?.textContent).toBe('@Ann')
  await userEvent.keyboard('{Shift>}{Enter}{/Shift}y')
  await userEvent.keyboard('{Enter}')
  expect([state.text, onSubmit.mock.calls.length]).toEqual([`Hi ${ANN} x\ny`, 1])
})

test('suggestions are there at once, so that Enter takes the first', async () => {
  const { type, onChoose } = openEditor()
  expect(await type('/gif s{Backspace}{Backspace}')).toBe('/gif')
  onChoose.mockReturnValueOnce(true)
  await userEvent.keyboard('{Enter}')
  expect(onChoose.mock.calls[0]?.[0]).toMatchObject({ insert: '/gif' })
  expect(await type('{Control>}a{/Control}:ap{Enter}')).toBe(':apple: ')
  await type(':a')
  expect(options()).toEqual([])
})

test('a name that is typed out becomes a chip when it ends', async () => {
  const { type } = openEditor({ people: [ann, { id: 'u2', name: 'Bo Lee' }] })
  expect(await type('@Ann{Escape} ')).toBe(`${ANN} `)
  expect(await type('{Control>}a{/Control}@Anna{Escape} ')).toBe('@Anna ')
  expect(await type('{Control>}a{/Control}@bo lee,')).toBe('[@Bo Lee](person:u2),')
})

test('names in a text from elsewhere become chips, also once their people are known', async () => {
  const { state, meet, type } = openEditor({ text: 'Ask @Ann!', people: [] })
  expect(state.text).toBe('Ask @Ann!')
  meet([ann])
  await expect.poll(() => state.text).toBe(`Ask ${ANN}!`)
  state.set('@Ann')
  await expect.poll(() => state.text).toBe(ANN)
  state.set('@Bob')
  await type(' x')
  meet([ann, { id: 'u3', name: 'Bob' }])
  expect(await type('y')).toBe('@Bob xy')
})

test('nothing goes beyond the limit, where a chip counts as its link', async () => {
  const { type, state } = openEditor({ text: `${ANN}ab`, maxLength: ANN.length + 3 })
  expect(await type('cd')).toBe(`${ANN}abc`)
  state.set(`${ANN}abcdefgh`)
  await expect.poll(() => type('{Backspace}')).toMatch(/abcdef/)
})

test('followers don’t see what isn’t sent yet', async () => {
  const { type } = openEditor()
  const heard = vi.fn()
  onTestFinished(watchUi(heard, () => true))
  await type('Half a thought')
  expect(heard).not.toHaveBeenCalled()
})

test('an empty field doesn’t scroll, however long its hint is', () => {
  const rest = { text: '', triggers: [], onTextChange() {}, onChoose: () => false, onSubmit() {} }
  render(
    <div style={{ width: 150 }}>
      <ComposerEditor aria-label="Message" placeholder="Message #where-people-meet" {...rest} />
    </div>,
  )
  const field = page.getByRole('textbox').element()
  expect(field.scrollHeight).toBe(field.clientHeight)
})
