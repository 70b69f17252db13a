import { getPreferences } from '#src/host/preferences/preferences.ts'
import type { CallAudio, CallAudioSettings } from '../call/audio-shapes.ts'
import type { SfuMeeting } from '../transport/meeting.ts'
import type { SfuParticipant } from '../transport/participants.ts'
import { analyserLevel, LEVEL_WINDOW, SILENCE } from './levels.ts'
import { playOnDevice } from './output-device.ts'

/** How fast volumes change, in seconds: sudden ones click. */
const RAMP = 0.01

type Entry = {
  readonly userId: string
  readonly track: MediaStreamTrack
  readonly gain: GainNode
  /** It hears the person before their volume is applied. Screen sound has none, since nobody asks how loud it is. */
  readonly analyser?: AnalyserNode
  readonly close: () => void
}

/** Plays everybody else in the meeting, and the sound of the screen that is watched. */
export function createCallAudio({ self, participants: { joined } }: SfuMeeting): CallAudio {
  const context = new AudioContext()
  const master = new GainNode(context)
  const output = new AnalyserNode(context, { fftSize: LEVEL_WINDOW })
  master.connect(output)
  master.connect(context.destination)
  void context.resume().catch(ignore)

  const buffer = new Float32Array(LEVEL_WINDOW)
  const entries = new Map<string, Entry>()
  let settings: CallAudioSettings = { deafened: false, volumes: {}, mutes: [], watching: null }
  const volumeOf = (userId: string) => (settings.mutes.includes(userId) ? 0 : (settings.volumes[userId] ?? 1))

  function give(key: string, userId: string, track: MediaStreamTrack | undefined, isVoice: boolean): void {
    const known = entries.get(key)
    if (known?.track === track) return
    known?.close()
    entries.delete(key)
    if (track) entries.set(key, { userId, track, ...playTrack(context, master, track, volumeOf(userId), isVoice) })
  }
  function update(participant: SfuParticipant): void {
    const { id, customParticipantId: userId, audioEnabled, audioTrack, screenShareEnabled } = participant
    const isOwn = userId === self.customParticipantId // from a second computer
    give(id, userId, audioEnabled && !isOwn ? audioTrack : undefined, true)
    const isWatched = screenShareEnabled && settings.watching === userId
    give(`${id}:stream`, userId, isWatched ? participant.screenShareTracks.audio : undefined, false)
  }
  function forget({ id, customParticipantId: userId }: SfuParticipant): void {
    give(id, userId, undefined, true)
    give(`${id}:stream`, userId, undefined, false)
  }
  const onDevice = ({ device }: { readonly device: MediaDeviceInfo }) => {
    if (device.kind === 'audiooutput') playOnDevice(context, device.deviceId)
  }

  const speaker = getPreferences().outputDevice || self.speaker?.deviceId
  if (speaker) playOnDevice(context, speaker)
  joined.toArray().forEach(update)
  joined.on('audioUpdate', update).on('screenShareUpdate', update).on('participantJoined', update)
  joined.on('participantLeft', forget)
  self.on('deviceUpdate', onDevice)

  return {
    level(userId) {
      let loudest = SILENCE
      for (const { userId: id, analyser } of entries.values()) {
        if (id === userId && analyser) loudest = Math.max(loudest, analyserLevel(analyser, buffer))
      }
      return loudest
    },
    output: () => analyserLevel(output, buffer),
    set(next) {
      const isOtherScreen = next.watching !== settings.watching
      settings = next
      if (isOtherScreen) joined.toArray().forEach(update)
      master.gain.setTargetAtTime(next.deafened ? 0 : 1, context.currentTime, RAMP)
      for (const { userId, gain } of entries.values()) {
        gain.gain.setTargetAtTime(volumeOf(userId), context.currentTime, RAMP)
      }
    },
    close() {
      joined.off('audioUpdate', update).off('screenShareUpdate', update).off('participantJoined', update)
      joined.off('participantLeft', forget)
      self.off('deviceUpdate', onDevice)
      for (const { close } of entries.values()) close()
      entries.clear()
      output.disconnect()
      void context.close().catch(ignore)
    },
  }
}

function playTrack(
  context: AudioContext,
  master: GainNode,
  track: MediaStreamTrack,
  volume: number,
  isVoice: boolean,
): Pick<Entry, 'gain' | 'analyser' | 'close'> {
  const stream = new MediaStream([track])
  // Chromium brings a remote track's sound only while an element plays it.
  const element = new Audio()
  element.muted = true
  element.srcObject = stream
  void element.play().catch(ignore) // emptied before it began
  const source = new MediaStreamAudioSourceNode(context, { mediaStream: stream })
  const gain = new GainNode(context, { gain: volume })
  source.connect(gain).connect(master)
  const analyser = isVoice ? new AnalyserNode(context, { fftSize: LEVEL_WINDOW }) : undefined
  if (analyser) source.connect(analyser)
  const close = () => {
    source.disconnect()
    gain.disconnect()
    analyser?.disconnect()
    element.srcObject = null
  }
  return { gain, analyser, close }
}

function ignore(): void {}
