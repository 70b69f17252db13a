import { afterEach, beforeEach, expect, test } from 'vitest'
import { userEvent } from 'vitest/browser'
import type { VoiceGateConfig } from '../call/audio-shapes.ts'
import { createGate } from './voice-gate.ts'

const RATE = 48_000
let context: AudioContext

beforeEach(async () => {
  await userEvent.click(document.body) // before the first press a page makes no sound
  context = new AudioContext({ sampleRate: RATE })
})
afterEach(() => context.close())

/** A gate with a microphone that is silent so far. */
async function start(mode: VoiceGateConfig['mode']) {
  const gate = createGate()
  gate.configure({ mode, auto: false, threshold: -50, releaseDelay: 200 })
  const microphone = new ConstantSourceNode(context, { offset: 0 })
  const sum = new IIRFilterNode(context, { feedforward: [1], feedback: [1, -1] })
  const output = new AnalyserNode(context, { fftSize: 32 })
  microphone
    .connect(await gate.middleware(context))
    .connect(sum)
    .connect(output)
  microphone.start()
  await new Promise(resolve => gate.onLevel(resolve)) // the page has had its first word
  const samples = new Float32Array(output.fftSize)
  /** How much has come out so far, in ms. */
  const passed = () => {
    output.getFloatTimeDomainData(samples)
    return ((samples.at(-1) ?? 0) / RATE) * 1000
  }
  return { gate, voice: microphone.offset, passed }
}

const keepBusy = (ms: number) => {
  for (const end = performance.now() + ms; performance.now() < end;);
}

test('a word that begins while the page is busy is heard whole', async () => {
  const { voice, passed } = await start('voice')
  const at = context.currentTime + 0.05
  voice.setValueAtTime(1, at).setValueAtTime(0, at + 0.1)
  keepBusy(250)
  await expect.poll(passed).toBeGreaterThan(94) // the gate opens softly
})

test('a key that is released while the page hangs closes the gate in time', async () => {
  const { gate, voice, passed } = await start('push-to-talk')
  voice.value = 1
  gate.hold('push-to-talk', true)
  await expect.poll(passed).toBeGreaterThan(0)
  const before = passed()
  keepBusy(800)
  const after = passed()
  expect(after - before).toBeLessThan(300)
  gate.hold('push-to-talk', false) // the page hears of it only now
  await new Promise(resolve => setTimeout(resolve, 100))
  expect(passed()).toBe(after)
})

test('a page that hangs lets no voice through for long', async () => {
  const { voice, passed } = await start('voice')
  voice.value = 1
  await expect.poll(passed).toBeGreaterThan(0)
  const before = passed()
  keepBusy(1600)
  expect(passed() - before).toBeLessThan(1200)
})
