import { loadRnnoise, RnnoiseWorkletNode } from '@sapphi-red/web-noise-suppressor'
// oxlint-disable import/default -- the build gives the files' addresses
import simdUrl from '@sapphi-red/web-noise-suppressor/rnnoise_simd.wasm?url'
import url from '@sapphi-red/web-noise-suppressor/rnnoise.wasm?url'
import workletUrl from '@sapphi-red/web-noise-suppressor/rnnoiseWorklet.js?url'
// oxlint-enable import/default
import type { AudioMiddleware } from '../transport/meeting.ts'

/** The only rate that the suppressor was trained for. */
const RATE = 48_000

let loaded: Promise<ArrayBuffer> | undefined

/** Takes out noise, typing and chatter around the speaker. */
export const rnnoiseMiddleware: AudioMiddleware = async context => {
  if (context.sampleRate !== RATE) throw new Error(`RNNoise needs 48 kHz, not ${context.sampleRate} Hz`)
  const [wasmBinary] = await Promise.all([load(), context.audioWorklet.addModule(workletUrl)])
  return new RnnoiseWorkletNode(context, { maxChannels: 1, wasmBinary })
}

function load(): Promise<ArrayBuffer> {
  loaded ??= loadRnnoise({ url, simdUrl }).catch((error: unknown) => {
    loaded = undefined
    throw error
  })
  return loaded
}
