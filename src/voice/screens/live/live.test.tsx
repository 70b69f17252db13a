import { useState } from 'react'
import { expect, onTestFinished, test, vi } from 'vitest'
import { page } from 'vitest/browser'
import { keepPressesAimed } from '#kit/behaviours/aimed-presses.ts'
import { checkExamples } from '#design/testing/check-examples.tsx'
import { render } from '#src/lib/testing/render.tsx'
import { SfuParticipant } from '../../transport/participants.ts'
import { screenShares } from './live-controls.ts'
import * as liveExamples from './live.examples.tsx'
import { callWith, Pane } from './live.examples.tsx'
import { loadVoiceKit } from './load-voice-kit.ts'
import { CallRowSwitch, CallStageSwitch, StreamStageSwitch } from './stage-switches.tsx'

test('everybody can use it', async () => {
  await loadVoiceKit()
  await checkExamples(liveExamples)
})

const tile = (name: string) => page.getByRole('group', { name, exact: true })

test('people come, go and are heard without a new snapshot', async () => {
  const { voice, meeting, participants } = callWith(['ana'], { level: id => (id === 'ana' ? -20 : -100) })
  const [ana] = participants
  if (!ana) throw new Error('Nobody is there')
  meeting.participants.joined.map.clear()
  render(
    <Pane>
      <CallStageSwitch voice={voice} />
    </Pane>,
  )
  await expect.element(page.getByText('Anyone in Tidepool can join.')).toBeVisible()

  meeting.participants.joined.map.set(ana.id, ana)
  meeting.participants.joined.emit('participantJoined', ana)
  await expect.element(tile('Ana Pires')).toHaveTextContent('muted')
  const level = () => (tile('Ana Pires').element() as HTMLElement).style.getPropertyValue('--level')
  expect(level()).toBe('1')

  Object.assign(ana, { audioEnabled: true })
  meeting.participants.joined.emit('audioUpdate', ana)
  await expect.element(tile('Ana Pires')).not.toHaveTextContent('muted')
})

test('who has a finger on a control keeps it while the call begins', async () => {
  const { voice } = callWith([])
  const who = { id: 'ana', name: 'Ana Pires' }
  const pane = (shown: typeof voice) => (
    <Pane>
      <CallStageSwitch voice={shown} onChat={() => {}} />
    </Pane>
  )
  const { rerender } = render(pane({ ...voice, meeting: undefined, dialing: who }))
  const mute = page.getByRole('button', { name: 'Mute' }).element() as HTMLElement
  mute.focus()
  rerender(pane({ ...voice, calling: who }))
  await expect.element(page.getByRole('button', { name: 'Chat' })).toBeVisible()
  expect(document.activeElement).toBe(mute)
})

test('a screen that is no longer shared says so, and whoever shares twice is listed once', async () => {
  const { voice, meeting, participants } = callWith(['ana'], { watching: 'ana' })
  const [ana] = participants
  if (!ana) throw new Error('Nobody is there')
  const again = new SfuParticipant('session-2', 'ana', 'Ana Pires')
  meeting.participants.joined.map.set(again.id, again)
  for (const person of [ana, again, meeting.self]) person.screenShareEnabled = true
  expect(screenShares(meeting)).toEqual([
    { id: 'me', name: 'Mara', own: true },
    { id: 'ana', name: 'Ana Pires', own: false },
  ])
  render(
    <Pane>
      <StreamStageSwitch voice={voice} />
    </Pane>,
  )
  await expect.element(page.getByText('Streaming', { exact: true })).toBeVisible()

  for (const person of [ana, again]) person.screenShareEnabled = false
  meeting.participants.joined.emit('screenShareUpdate', ana)
  await expect.element(page.getByText("Ana Pires isn't streaming")).toBeVisible()
  meeting.participants.joined.map.clear()
  meeting.participants.joined.emit('participantLeft', ana)
  await expect.element(page.getByText('The stream ended')).toBeVisible()
})

test('who hides the call by two presses stays in it', async () => {
  onTestFinished(keepPressesAimed())
  const leave = vi.fn(async () => {})
  const { voice } = callWith(['ana'], { leave })
  function Call() {
    const [callOpen, setOpen] = useState(true)
    const Switch = callOpen ? CallStageSwitch : CallRowSwitch
    return <Switch voice={{ ...voice, callOpen, stopWatching: () => setOpen(false) }} />
  }
  render(
    <Pane>
      <Call />
    </Pane>,
  )
  await page.getByRole('button', { name: 'Hide call' }).dblClick()
  await expect.element(page.getByRole('button', { name: 'Leave call' })).toBeVisible()
  expect(leave).not.toHaveBeenCalled()
})

test('the server’s mute can’t be lifted here', async () => {
  const toggleMute = vi.fn()
  render(
    <Pane>
      <CallStageSwitch voice={callWith([], { serverMuted: true, toggleMute }).voice} />
    </Pane>,
  )
  await page.getByRole('button', { name: 'Server muted' }).click({ force: true })
  expect(toggleMute).not.toHaveBeenCalled()
})
