// Runs in the thread of the sound, which goes on while the page is busy.
import { BLOCK_FRAMES, createRamp } from './gate-ramp.ts'
import { blockLevel } from './levels.ts'

declare const sampleRate: number
declare const currentTime: number
declare const registerProcessor: (name: string, processor: object) => void
declare const AudioWorkletProcessor: new () => { readonly port: MessagePort }

/** How long an open gate stays open without a word from the page, in seconds: one that hangs notices no released key. */
const TRUST_S = 1

/** Tells the page how loud each block is, and lets sound through if the page says so. */
class GateProcessor extends AudioWorkletProcessor {
  /** What was heard comes out two blocks later: by then the page has decided, and no word loses its beginning. */
  readonly kept = new Float32Array(2 * BLOCK_FRAMES)
  readonly ramp = createRamp(sampleRate)
  at = 0
  openUntil = 0

  constructor() {
    super()
    this.port.onmessage = ({ data: isOpen }: MessageEvent<boolean>) =>
      void (this.openUntil = isOpen ? currentTime + TRUST_S : 0)
  }

  process([[heard]]: [[Float32Array?]], [[sent]]: [[Float32Array]]): boolean {
    const { kept, at } = this
    const end = at + sent.length
    this.ramp(kept.subarray(at, end), sent, currentTime < this.openUntil)
    if (heard) kept.set(heard, at)
    else kept.fill(0, at, end)
    this.at = end % kept.length
    if (end % BLOCK_FRAMES === 0) this.port.postMessage(blockLevel(kept.subarray(end - BLOCK_FRAMES, end)))
    return true
  }
}

registerProcessor('gate', GateProcessor)
