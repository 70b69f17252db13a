import type { Preferences } from '#src/host/preferences/preferences.ts'
import { sameJson } from '#src/records/same-json.ts'
import type { AudioMiddleware, SfuMeeting } from '../transport/meeting.ts'
import { VoiceJoinError } from '../transport/voice-join-error.ts'
import type { AudioParts, VoiceGate } from './audio-shapes.ts'
import type { JoinLog } from './join-log.ts'

export const micConstraints = ({ echoCancellation, noiseSuppression, autoGainControl }: Preferences) => ({
  echoCancellation,
  noiseSuppression,
  autoGainControl,
})

/** Chooses the person's own devices for a call that begins; others do if one is missing. */
export async function chooseDevices({ self }: SfuMeeting, prefs: Preferences, log: JoinLog): Promise<void> {
  const find = async (id: string, stage: string, devices: () => Promise<MediaDeviceInfo[]>) =>
    id === '' ? undefined : (await log.time(stage, devices())).find(({ deviceId }) => deviceId === id)
  self.device = await find(prefs.inputDevice, 'microphones', self.getAudioDevices)
  self.speaker = await find(prefs.outputDevice, 'speakers', self.getSpeakerDevices)
}

/** Opens the microphone, with all that its sound goes through. Without the gate nobody could talk by a key only. */
export async function openMicrophone(meeting: SfuMeeting, gate: VoiceGate, noise?: AudioMiddleware): Promise<void> {
  meeting.self.middlewares = noise ? [noise] : []
  const { success, message = '' } = await meeting.self.addAudioMiddleware(gate.middleware)
  if (success) return
  if (noise) return openMicrophone(meeting, gate) // the call goes on without noise suppression
  console.error('[voice] microphone gate', message)
  throw new VoiceJoinError(gateProblem(message))
}

function gateProblem(message: string): string {
  if (/NotFoundError|device not found/i.test(message)) return 'No microphone was found. Plug one in, then rejoin.'
  if (/NotAllowedError|permission|denied/i.test(message)) {
    return 'The microphone is blocked. Allow it for harborloom in your browser or system settings, then rejoin.'
  }
  return "Your microphone couldn't be set up. Try again."
}

/** Applies preferences that were changed during a call. */
export async function applyToMeeting(
  { self }: SfuMeeting,
  before: Preferences,
  now: Preferences,
  { rnnoiseMiddleware }: AudioParts,
): Promise<void> {
  const processing = micConstraints(now)
  await self.rawAudioTrack?.applyConstraints(processing).catch(() => {}) // some microphones can't
  if (!sameJson(processing, micConstraints(before))) {
    self.processing = processing
    if (self.rawAudioTrack) await self.client.rebuild(true) // Chromium leaves an open one as it was
  }
  const choose = async (
    id: string,
    current: MediaDeviceInfo | undefined,
    devices: () => Promise<MediaDeviceInfo[]>,
  ) => {
    if (!id || current?.deviceId === id) return
    const device = (await devices()).find(({ deviceId }) => deviceId === id)
    if (device) await self.setDevice(device)
  }
  if (now.inputDevice !== before.inputDevice) await choose(now.inputDevice, self.device, self.getAudioDevices)
  if (now.outputDevice !== before.outputDevice) await choose(now.outputDevice, self.speaker, self.getSpeakerDevices)
  if (now.enhancedNoise === before.enhancedNoise) return
  // It goes before the gate, which stays all the while: without it everything would be heard for a moment.
  await self.removeAudioMiddleware(rnnoiseMiddleware)
  if (now.enhancedNoise) await self.addAudioMiddleware(rnnoiseMiddleware, 'first')
}
