import { expect, test } from 'vitest'
import { userEvent } from 'vitest/browser'
import { createGate } from './voice-gate.ts'

const keepBusy = (ms: number) => {
  for (const end = performance.now() + ms; performance.now() < end;);
}

test('a voice doesn’t break up while the page is busy, and isn’t heard for long while it hangs', async () => {
  await userEvent.click(document.body) // before the first press a page makes no sound
  const context = new AudioContext({ sampleRate: 48_000 })
  const gate = createGate()
  // It only ever gets louder, so that what is missing, late or said twice shows.
  const voice = new ConstantSourceNode(context, { offset: 0.1 })
  voice.offset.linearRampToValueAtTime(1, context.currentTime + 60)
  const heard = new AnalyserNode(context, { fftSize: 16_384 })
  voice.connect(await gate.middleware(context)).connect(heard)
  voice.start()
  const samples = new Float32Array(heard.fftSize)
  await expect.poll(() => (heard.getFloatTimeDomainData(samples), samples[0])).toBeGreaterThan(0.05)
  keepBusy(400)
  heard.getFloatTimeDomainData(samples)
  expect(samples.every((sample, at) => at === 0 || sample >= samples[at - 1]!)).toBe(true)
  keepBusy(1200)
  heard.getFloatTimeDomainData(samples)
  expect(samples.every(sample => sample === 0)).toBe(true)
  await context.close()
})
