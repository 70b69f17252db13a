import { afterEach, beforeAll, expect, test, vi } from 'vitest'
import { userEvent } from 'vitest/browser'
import { patchPreferences, getPreferences } from '#src/host/preferences/preferences.ts'
import { fakeMeeting } from '../testing/fake-voice.ts'
import { SfuParticipant } from '../transport/participants.ts'
import { createCallAudio } from './call-audio.ts'
import { blockLevel } from './levels.ts'
import { rnnoiseMiddleware } from './noise-suppression.ts'
import spriteUrl from './sound-sprite.ogg?url'
import { playVoiceSound, soundSprite } from './voice-sounds.ts'

/** Before the first press a page makes no sound. */
beforeAll(() => userEvent.click(document.body))

const contexts: AudioContext[] = []
afterEach(async () => {
  await Promise.all(contexts.splice(0).map(context => context.close()))
})

function hum(frequency = 440) {
  const context = new AudioContext({ sampleRate: 48_000 })
  contexts.push(context)
  const tone = new OscillatorNode(context, { frequency })
  const destination = new MediaStreamAudioDestinationNode(context)
  tone.connect(destination)
  tone.start()
  return destination.stream.getAudioTracks()[0]
}

test('each person is heard as loud as one wants, and a screen only while it is watched', async () => {
  const meeting = fakeMeeting()
  const { joined } = meeting.participants
  const ana = new SfuParticipant('session-ana', 'ana', 'Ana')
  Object.assign(ana, { audioEnabled: true, audioTrack: hum() })
  joined.map.set(ana.id, ana)
  const audio = createCallAudio(meeting)
  const settings = { deafened: false, volumes: {}, mutes: [], watching: null }
  await expect.poll(() => audio.level('ana')).toBeGreaterThan(-10)
  await expect.poll(audio.output).toBeGreaterThan(-10)

  audio.set({ ...settings, mutes: ['ana'] })
  await expect.poll(audio.output).toBe(-100)
  expect(audio.level('ana')).toBeGreaterThan(-10)

  Object.assign(ana, { audioEnabled: false, screenShareEnabled: true, screenShareTracks: { audio: hum(880) } })
  joined.emit('audioUpdate', ana)
  audio.set(settings)
  await new Promise(resolve => setTimeout(resolve, 100))
  expect([audio.level('ana'), audio.output()]).toEqual([-100, -100])
  audio.set({ ...settings, watching: 'ana' })
  await expect.poll(audio.output).toBeGreaterThan(-10)
  expect(audio.level('ana')).toBe(-100)
  audio.set({ ...settings, watching: 'ana', deafened: true })
  await expect.poll(audio.output).toBe(-100)
  audio.close()
})

test('one’s own second computer is not heard', async () => {
  const meeting = fakeMeeting()
  const laptop = new SfuParticipant('session-2', meeting.self.customParticipantId, 'Mara')
  Object.assign(laptop, { audioEnabled: true, audioTrack: hum() })
  meeting.participants.joined.map.set(laptop.id, laptop)
  const audio = createCallAudio(meeting)
  await new Promise(resolve => setTimeout(resolve, 300))
  expect(audio.output()).toBe(-100)
  audio.close()
})

test('every cue lies where it is played from', async () => {
  const context = new OfflineAudioContext(1, 1, 48_000)
  const buffer = await context.decodeAudioData(await (await fetch(spriteUrl)).arrayBuffer())
  const samples = buffer.getChannelData(0)
  const levelIn = (from: number, to: number) => blockLevel(samples.slice(from * 48_000, to * 48_000))
  for (const [name, { start, end }] of Object.entries(soundSprite)) {
    expect(levelIn(start, end), name).toBeGreaterThan(-35)
    expect([levelIn(start - 0.1, start - 0.01), levelIn(end + 0.01, end + 0.1)].every(level => level < -60)).toBe(true)
  }
})

test('cues are as loud as the person set them, however many come at once', async () => {
  const before = getPreferences()
  const gains: number[] = []
  const { GainNode: Gain } = window
  vi.stubGlobal(
    'GainNode',
    class extends Gain {
      constructor(context: BaseAudioContext, options: GainOptions) {
        super(context, options)
        gains.push(options.gain ?? 1)
      }
    },
  )
  patchPreferences({ soundVolume: 60, soundEffects: true })
  for (let people = 0; people < 19; people++) playVoiceSound('join')
  playVoiceSound('ptt-on')
  playVoiceSound('join', 0)
  patchPreferences({ soundEffects: false })
  playVoiceSound('join', 100)
  await expect.poll(() => gains.map(gain => Number(gain.toFixed(3)))).toEqual([0.36, 0.144])
  patchPreferences(before)
  vi.unstubAllGlobals()
})

test('a hum is suppressed at 48 kHz, and nowhere else', async () => {
  type Context = AudioContext & OfflineAudioContext
  const contextOf = (rate: number) => new OfflineAudioContext(1, 10 * rate, rate) as unknown as Context
  await expect(rnnoiseMiddleware(contextOf(44_100))).rejects.toThrow('RNNoise needs 48 kHz, not 44100 Hz')

  const context = contextOf(48_000)
  const tone = new OscillatorNode(context, { frequency: 60, type: 'triangle' })
  const far = tone.connect(new GainNode(context, { gain: 0.1 }))
  far.connect(await rnnoiseMiddleware(context)).connect(context.destination)
  tone.start()
  // Else it would all be over before the suppressor has loaded.
  for (let at = 0.1; at < 2; at += 0.1) void context.suspend(at).then(() => setTimeout(() => void context.resume(), 30))
  const heard = (await context.startRendering()).getChannelData(0).slice(-48_000)
  expect(heard.some(sample => sample !== 0)).toBe(true)
  expect(blockLevel(heard)).toBeLessThan(-50)
})
