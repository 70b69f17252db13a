import { afterEach, expect, test, vi } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { checkExamples } from '#design/testing/check-examples.tsx'
import { createAgent } from '#src/agent/tools/create-agent.ts'
import {
  defaultPreferences,
  getPreferences,
  patchPreferences,
  subscribePreferences,
} from '#src/host/preferences/preferences.ts'
import { closeVoiceSettings, openVoiceSettings } from '#src/host/voice-settings.ts'
import { createListeners } from '#src/lib/listeners.ts'
import { useSettingsLocation } from '#src/navigation/settings-location.ts'
import { render } from '#src/lib/testing/render.tsx'
import { fakeMeeting, fakeVoice } from '../testing/fake-voice.ts'
import { useVoiceSettingsProps } from './use-voice-settings-props.tsx'
import { VoiceSettingsBody } from './voice-settings-body.tsx'
import * as voiceSettingsExamples from './voice-settings.examples.tsx'
import { VoiceSettings } from './voice-settings.tsx'

afterEach(() => {
  patchPreferences(defaultPreferences)
  vi.restoreAllMocks()
})

test('everybody can use them', () => checkExamples(voiceSettingsExamples))

const device = (kind: MediaDeviceKind, deviceId: string, label = '') => ({ kind, deviceId, label }) as MediaDeviceInfo

function Settings({ voice = fakeVoice(), devices = false }) {
  return <VoiceSettingsBody {...useVoiceSettingsProps(voice, devices)} />
}

test('devices can be chosen while the microphone is blocked', async () => {
  vi.spyOn(navigator.mediaDevices, 'getUserMedia').mockRejectedValue(new DOMException('Blocked', 'NotAllowedError'))
  vi.spyOn(navigator.mediaDevices, 'enumerateDevices').mockResolvedValue([
    device('audioinput', 'usb'),
    device('audioinput', ''),
    device('videoinput', 'eye', 'Camera'),
    device('audiooutput', 'default', 'Default'),
  ])
  patchPreferences({ inputDevice: 'usb' })
  render(<Settings devices />)
  await expect.element(page.getByText("Couldn't open your microphone (Blocked).")).toBeVisible()
  const microphone = page.getByRole('combobox', { name: 'Microphone' })
  await expect.element(microphone).toHaveTextContent('Microphone 1')
  await microphone.click()
  await page.getByRole('option', { name: 'System default' }).click()
  expect(getPreferences().inputDevice).toBe('')
  await page.getByRole('combobox', { name: 'Speakers' }).click()
  await expect.element(page.getByRole('option')).toHaveTextContent('Default')
})

test('whoever goes on writing after the settings opened keeps their microphone', async () => {
  vi.spyOn(navigator.mediaDevices, 'getUserMedia').mockRejectedValue(new DOMException('Blocked', 'NotAllowedError'))
  vi.spyOn(navigator.mediaDevices, 'enumerateDevices').mockResolvedValue([device('audioinput', 'usb', 'Desk')])
  render(<VoiceSettings voice={fakeVoice()} />)
  openVoiceSettings()
  await expect.element(page.getByRole('combobox', { name: 'Microphone' })).toBeVisible()
  await expect.poll(() => page.getByRole('dialog').element().contains(document.activeElement)).toBe(true)
  await userEvent.keyboard('do so')
  expect(getPreferences().inputDevice).toBe('')
  closeVoiceSettings()
})

test('the microphone closes with the settings', async () => {
  const context = new AudioContext()
  const { stream } = new MediaStreamAudioDestinationNode(context)
  vi.spyOn(navigator.mediaDevices, 'getUserMedia').mockResolvedValue(stream)
  const { unmount } = render(<Settings devices />)
  await expect.element(page.getByRole('meter', { name: 'Microphone level' })).toBeInTheDocument()
  unmount()
  await expect.poll(() => stream.getTracks().map(({ readyState }) => readyState)).toEqual(['ended'])
  await context.close()
})

test('the meter shows what the gate of a call hears', async () => {
  const levels = createListeners<[number, boolean, number]>()
  const voice = fakeVoice()
  const gate = { ...voice.gate, onLevel: levels.add }
  patchPreferences({ autoSensitivity: false, sensitivity: -42 })
  const { host, rerender } = render(<Settings voice={{ ...voice, gate }} />)
  await expect.element(page.getByText('−42 dB')).toBeVisible()
  expect(levels.count()).toBe(0)
  rerender(<Settings voice={{ ...voice, gate, meeting: fakeMeeting() }} />)
  levels.tell(-30, true, -42)
  const bar = () => host.querySelector<HTMLElement>('[data-active]')?.style.width
  await expect.poll(bar).toBe('70%')
  levels.tell(-120, false, -42)
  await expect.poll(bar).toBeUndefined()
})

test('push to talk leads to its key', async () => {
  const Place = () => <output>{useSettingsLocation()?.anchor}</output>
  render([<Settings key="settings" />, <Place key="place" />])
  await page.getByRole('tab', { name: 'Push to talk' }).click()
  expect(getPreferences().inputMode).toBe('push-to-talk')
  await userEvent.click(page.getByRole('button', { name: 'Set keybind' }))
  await expect.element(page.getByRole('status')).toHaveTextContent('push-to-talk')
})

test('an agent that looks for something changes no input mode', async () => {
  render(<Settings />)
  const modes: string[] = []
  const stop = subscribePreferences(() => modes.push(getPreferences().inputMode))
  await createAgent().query({ closed: true })
  stop()
  expect(modes).toEqual([])
})
