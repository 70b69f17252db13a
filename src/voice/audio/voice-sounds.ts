import { getPreferences } from '#src/host/preferences/preferences.ts'
import { fetchInSession } from '#src/lib/session-scope.ts'
import type { VoiceSound } from '../call/audio-shapes.ts'
import { playOnDevice } from './output-device.ts'
// oxlint-disable-next-line import/default -- the build gives the file's address
import spriteUrl from './sound-sprite.ogg?url'

/** Where each sound of the file begins and ends, in seconds. */
export const soundSprite = {
  celebration: { start: 4, end: 5 },
  ringtone_loop: { start: 13, end: 15 },
  select: { start: 16, end: 16.1 },
  toggle_off: { start: 40, end: 40.099_727_891_156_46 },
  toggle_on: { start: 42, end: 42.099_727_891_156_46 },
  transition_down: { start: 44, end: 44.100_181_405_895_69 },
  transition_up: { start: 46, end: 46.100_634_920_634_92 },
} as const

type Played = { readonly sprite: keyof typeof soundSprite; readonly rate: number; readonly gain: number }

export const voiceSounds: Readonly<Record<VoiceSound, Played>> = {
  join: { sprite: 'transition_up', rate: 1, gain: 1 },
  leave: { sprite: 'transition_down', rate: 1, gain: 1 },
  'peer-join': { sprite: 'transition_up', rate: 1.25, gain: 0.7 },
  'peer-leave': { sprite: 'transition_down', rate: 1.25, gain: 0.7 },
  mute: { sprite: 'toggle_off', rate: 1, gain: 1 },
  unmute: { sprite: 'toggle_on', rate: 1, gain: 1 },
  deafen: { sprite: 'toggle_off', rate: 0.8, gain: 1 },
  undeafen: { sprite: 'toggle_on', rate: 0.8, gain: 1 },
  'ptt-on': { sprite: 'select', rate: 1.1, gain: 0.4 },
  'ptt-off': { sprite: 'select', rate: 0.9, gain: 0.4 },
  'stream-start': { sprite: 'celebration', rate: 1, gain: 0.6 },
  'stream-stop': { sprite: 'transition_down', rate: 0.9, gain: 0.8 },
  ring: { sprite: 'ringtone_loop', rate: 1, gain: 0.8 },
}

/** Plays a cue, at the person's own volume unless another one (0 to 100) is to be tried. */
export function playVoiceSound(name: VoiceSound, volume = getPreferences().soundVolume): void {
  const { soundEffects, outputDevice } = getPreferences()
  if (!soundEffects || volume === 0 || begun.has(name)) return
  begun.add(name)
  queueMicrotask(() => begun.delete(name))
  context ??= new AudioContext()
  const playing = context
  void playing.resume()
  if (outputDevice !== speaker) {
    speaker = outputDevice
    playOnDevice(playing, outputDevice)
  }
  sprite ??= loadSprite(playing)
  void sprite.then(buffer => buffer && play(playing, buffer, voiceSounds[name], volume))
}

/** In this moment. When a whole call comes back together, its cues on top of each other would be a bang. */
const begun = new Set<VoiceSound>()
let context: AudioContext | undefined
let speaker = ''
let sprite: Promise<AudioBuffer | undefined> | undefined

async function loadSprite(playing: AudioContext): Promise<AudioBuffer | undefined> {
  try {
    const response = await fetchInSession(spriteUrl)
    return await playing.decodeAudioData(await response.arrayBuffer())
  } catch (error) {
    console.warn('[voice] no sounds', error)
    return (sprite = undefined) // the next one tries again
  }
}

function play(playing: AudioContext, buffer: AudioBuffer, { sprite: part, rate, gain }: Played, volume: number): void {
  const source = new AudioBufferSourceNode(playing, { buffer, playbackRate: rate })
  const { start, end } = soundSprite[part]
  source.connect(new GainNode(playing, { gain: gain * (volume / 100) ** 2 })).connect(playing.destination)
  source.start(0, start, end - start)
}
