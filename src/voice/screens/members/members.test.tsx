import { afterEach, expect, test, vi } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { checkExamples } from '#design/testing/check-examples.tsx'
import { renderWith } from '#src/backend/modules/testing/render-with.tsx'
import { defaultPreferences, getPreferences, patchPreferences } from '#src/host/preferences/preferences.ts'
import { fakeBackend } from '#src/records/testing/fake-backend.ts'
import type { VoiceSnapshot } from '../../call/voice-snapshot.ts'
import { fakeMeeting, fakeVoice } from '../../testing/fake-voice.ts'
import { LateSpeaking } from '../live/load-voice-kit.ts'
import * as membersExamples from './members.examples.tsx'
import { VoiceMemberList } from './voice-member-list.tsx'

afterEach(() => patchPreferences(defaultPreferences))

test('everybody can use it', () => checkExamples(membersExamples, ['label-content-name-mismatch']))

const target = { channelId: 'c1', channelName: 'lounge', serverId: 's1', serverName: 'Tidepool' }
const ana = { id: 'ana', name: 'Ana', live: true }
const own = { id: 'me', name: 'Mara' }
const button = (name: string) => page.getByRole('button', { name })
const item = (name: string, role = 'menuitem') => page.getByRole(role, { name })

function show(voice: Partial<VoiceSnapshot> = {}, channels?: readonly { id: string; name: string }[]) {
  const answer = { scopeId: 'server:s1', userId: 'ana', serverMuted: true, serverDeafened: false, move: null }
  const backend = fakeBackend({ 'voice.moderate': () => answer, 'voice.move': () => answer })
  renderWith(
    backend,
    <VoiceMemberList
      members={[ana, own]}
      voice={fakeVoice(voice)}
      target={target}
      mod={channels && { serverId: 's1', channels }}
    />,
  )
  return backend
}

test('how loud somebody is, is one’s own choice', async () => {
  patchPreferences({ userVolumes: { ana: 1.5, tom: 0.5 } })
  show()
  await button('Ana').first().click()
  await expect.element(page.getByText('150%')).toBeVisible()
  const slider = page.getByRole('slider', { name: "Ana's volume" }).element()
  if (slider instanceof HTMLElement) slider.focus()
  await userEvent.keyboard('{ArrowRight}')
  await expect.poll(() => getPreferences().userVolumes).toEqual({ ana: 1.55, tom: 0.5 })
  await item('Mute for me', 'menuitemcheckbox').click()
  expect(getPreferences().userMutes).toEqual(['ana'])
  if (!item('Reset volume').query()) await button('Ana').first().click()
  await item('Reset volume').click()
  expect(getPreferences().userVolumes).toEqual({ tom: 0.5 })
})

test('a screen is watched without opening the menu', async () => {
  const watch = vi.fn()
  show({ watch })
  await button("Watch Ana's stream").click()
  expect(watch.mock.calls).toEqual([[target, 'ana']])
  expect(item('Follow Ana').query()).toBeNull()
})

test('only moderators have a menu for themselves, and move people where there is somewhere to go', async () => {
  await LateSpeaking.preload() // it brings rows of its own
  const inCall = { connected: true, target, meeting: fakeMeeting() }
  show(inCall)
  await expect.element(page.getByText('Mara')).toBeVisible()
  expect(button('Mara').query()).toBeNull()

  const lounge = { id: 'c1', name: 'lounge' }
  const backend = show(inCall, [lounge, { id: 'c2', name: 'Quiet corner' }])
  await button('Mara').click()
  expect(item('Follow Mara').query()).toBeNull()
  await item('Move to').click()
  await item('Quiet corner').click()
  await expect
    .poll(backend.inputs)
    .toEqual([expect.objectContaining({ scopeId: 'server:s1', userId: 'me', roomId: 'c2', roomName: 'Quiet corner' })])
})
