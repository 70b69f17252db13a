// Runs in the thread of the sound, which goes on while the page is busy.
import { BLOCK_FRAMES, createRamp, VOICE_HOLD_MS } from './gate-ramp.ts'
import { blockLevel } from './levels.ts'

declare const sampleRate: number
declare const currentTime: number
declare const registerProcessor: (name: string, processor: object) => void
declare const AudioWorkletProcessor: new () => { readonly port: MessagePort }

/** A block that ended then was so loud, in dB. Times are the context's, in seconds. */
export type HeardBlock = { readonly level: number; readonly end: number }
/** The page's answer to it. */
export type GateOrder = {
  /** What is heard later doesn't pass unless the page has said more: one that hangs notices no released key. */
  readonly until: number
  /** Only what is louder opens the gate, in dB; without it everything passes. */
  readonly threshold?: number
}

/** Lets sound through as the page has ordered, and tells it how loud each block is. */
class GateProcessor extends AudioWorkletProcessor {
  /** What was heard comes out a block later: by then it is known to be a voice, and no word loses its beginning. */
  readonly kept = new Float32Array(BLOCK_FRAMES)
  readonly ramp = createRamp(sampleRate)
  at = 0
  order: GateOrder = { until: 0 }
  voiceUntil = 0

  constructor() {
    super()
    this.port.onmessage = ({ data }: MessageEvent<GateOrder>) => void (this.order = data)
  }

  process([[heard]]: [[Float32Array?]], [[sent]]: [[Float32Array]]): boolean {
    const { kept, at, order } = this
    const end = at + sent.length
    const heardAt = currentTime - BLOCK_FRAMES / sampleRate // what comes out now
    const isWanted = order.threshold === undefined || heardAt < this.voiceUntil
    this.ramp(kept.subarray(at, end), sent, isWanted && heardAt < order.until)
    if (heard) kept.set(heard, at)
    else kept.fill(0, at, end)
    this.at = end % BLOCK_FRAMES
    if (this.at === 0) this.hear(blockLevel(kept))
    return true
  }

  hear(level: number): void {
    const { threshold = Infinity } = this.order
    if (level > threshold) this.voiceUntil = currentTime + VOICE_HOLD_MS / 1000
    this.port.postMessage({ level, end: currentTime } satisfies HeardBlock)
  }
}

registerProcessor('gate', GateProcessor)
