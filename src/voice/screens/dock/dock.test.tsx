import { expect, test, vi } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { checkExamples } from '#design/testing/check-examples.tsx'
import { render } from '#src/lib/testing/render.tsx'
import { dmCallTarget } from '../../call/voice-target.ts'
import { fakeMeeting, fakeVoice } from '../../testing/fake-voice.ts'
import { consentTexts } from '../stage/call-texts.ts'
import * as dockExamples from './dock.examples.tsx'
import { Dock, dockBackend, lounge } from './dock.examples.tsx'

test('everybody can use it', () => checkExamples(dockExamples))

const button = (name: string) => page.getByRole('button', { name, exact: true })

test.each([
  [{}, 'Mute', 'false'],
  [{ selfMuted: true }, 'Unmute', 'true'],
  [{ deafened: true }, 'Unmute', 'true'],
  [{ listening: true, selfMuted: true }, 'Turn on microphone', 'false'],
  [{ serverMuted: true }, 'Server muted', 'true'],
])('%j: the microphone says "%s"', async (fields, name, pressed) => {
  const toggleMute = vi.fn()
  render(<Dock voice={fakeVoice({ target: lounge, toggleMute, ...fields })} />)
  await expect.element(button(name)).toHaveAttribute('aria-pressed', pressed)
  button(name).element().focus()
  await userEvent.keyboard('{Enter}')
  expect(toggleMute).toHaveBeenCalledTimes('serverMuted' in fields ? 0 : 1)
})

test('an agent asks before it undeafens somebody who would be heard then', async () => {
  const deafened = { target: lounge, deafened: true }
  const { rerender } = render(<Dock voice={fakeVoice(deafened)} />)
  await expect.element(button('Undeafen')).toHaveAttribute('data-agent-confirm', consentTexts.microphone)
  rerender(<Dock voice={fakeVoice({ ...deafened, selfMuted: true })} />)
  await expect.element(button('Undeafen')).not.toHaveAttribute('data-agent-confirm')
})

test('a direct call has no limit', async () => {
  const backend = dockBackend({ capHours: 10 })
  const { rerender } = render(<Dock backend={backend} voice={fakeVoice({ target: dmCallTarget('d', 'Ana', true) })} />)
  await expect.element(page.getByText('@Ana, Direct messages')).toBeVisible()
  expect(backend.called()).not.toContain('voice.usage')
  rerender(<Dock backend={backend} voice={fakeVoice({ target: lounge })} />)
  await expect.element(page.getByText('0 of 10 free voice hours used this month')).toBeVisible()
})

test('its buttons can be used while one looks at the connection', async () => {
  const openCall = vi.fn()
  const joined = { target: lounge, connected: true, meeting: fakeMeeting(), openCall }
  render([
    <Dock key="dock" voice={fakeVoice(joined)} />,
    <button key="other" style={{ position: 'fixed', right: 0, top: 0 }}>
      Elsewhere
    </button>,
  ])
  await button('Voice connected. Show connection details').click()
  const details = page.getByRole('dialog', { name: 'Connection' })
  await expect.element(details).toBeVisible()
  await button('Mute').click()
  await expect.element(details).toBeVisible()
  await button('Elsewhere').click()
  await expect.element(details).not.toBeInTheDocument()
  await button('lounge, Tidepool').click()
  expect(openCall).toHaveBeenCalledOnce()
})

test('a call that failed can be joined again, or dismissed', async () => {
  const [join, dismissFailed] = [vi.fn(async () => true), vi.fn()]
  const problem = { title: 'Lost connection to voice' }
  render(<Dock voice={fakeVoice({ failed: { target: lounge, problem }, join, dismissFailed })} />)
  await button('Rejoin').click()
  await button('Dismiss').click()
  expect([join.mock.calls, dismissFailed.mock.calls.length]).toEqual([[[lounge]], 1])
})
