import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import type { VoiceGateConfig } from '../call/audio-shapes.ts'
import { createGate } from './voice-gate.ts'

const BLOCK = 1024
const RATE = 48_000

beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

/** A gate that hears blocks of one loudness, `ms` apart, and says whether each was let through. */
function start(config: Partial<VoiceGateConfig> = {}) {
  const gate = createGate()
  gate.configure({ mode: 'voice', auto: false, threshold: -50, releaseDelay: 200, ...config })
  const makeNode = () => {
    const node: Partial<ScriptProcessorNode> = {}
    const context = { sampleRate: RATE, createScriptProcessor: () => node } as unknown as AudioContext
    void gate.middleware(context)
    return node
  }
  let node = makeNode()
  function hear(level: number, ms = 0) {
    vi.advanceTimersByTime(ms)
    const input = new Float32Array(BLOCK).fill(10 ** (level / 20))
    const output = new Float32Array(BLOCK)
    const channel = (data: Float32Array) => ({ getChannelData: () => data }) as unknown as AudioBuffer
    const event = { inputBuffer: channel(input), outputBuffer: channel(output) } as AudioProcessingEvent
    node.onaudioprocess?.call(node as ScriptProcessorNode, event)
    return { isOpen: gate.talking, output }
  }
  return { gate, hear, rebuild: () => void (node = makeNode()) }
}

test('a voice opens the gate at once and keeps it open for 300 ms, also through a new node', () => {
  const { gate, hear, rebuild } = start()
  expect(hear(-60).isOpen).toBe(false)
  expect(gate.sent).toBe(-100)
  const { output } = hear(-20)
  expect(gate.sent).toBeCloseTo(-20)
  expect([output[0], output[479], output[1023]].map(sample => Math.round((sample ?? 0) * 1000))).toEqual([0, 100, 100])
  rebuild()
  expect([hear(-60, 299).isOpen, hear(-60, 1).isOpen]).toEqual([true, false])
})

test('keys decide before voices', () => {
  const { gate, hear } = start({ mode: 'push-to-talk' })
  expect(hear(-10).isOpen).toBe(false)
  gate.hold('push-to-talk', true)
  expect(hear(-90).isOpen).toBe(true)
  gate.hold('push-to-mute', true)
  expect(hear(-10).isOpen).toBe(false)
  gate.hold('push-to-mute', false)
  gate.hold('push-to-talk', false)
  expect([hear(-10, 199).isOpen, hear(-10, 1).isOpen]).toEqual([true, false])

  gate.configure({ mode: 'voice', auto: false, threshold: -50, releaseDelay: 200 })
  gate.hold('push-to-mute', true)
  expect(hear(-10).isOpen).toBe(false)
  gate.hold('push-to-mute', false)
  expect(hear(-10).isOpen).toBe(true)
})

test('the automatic threshold follows the room, and stays at -70 dB in a silent one', () => {
  const { gate, hear } = start({ auto: true })
  const thresholds: number[] = []
  gate.onLevel((_, __, threshold) => thresholds.push(threshold))
  for (let block = 0; block < 100; block++) hear(-100)
  expect(thresholds.at(-1)).toBe(-70)
  expect(hear(-65).isOpen).toBe(true)
  for (let block = 0; block < 30_000; block++) hear(-72, 20)
  expect(thresholds.at(-1)).toBeCloseTo(-62, 0)
  expect(hear(-65, 300).isOpen).toBe(false)
})
