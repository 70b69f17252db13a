/** The gate decides for so many samples at a time. */
export const BLOCK_FRAMES = 1024
/** How long the gate stays open after the last loud block. */
export const VOICE_HOLD_MS = 300
/** A full swing between closed and open, in seconds: shorter ones click. */
const RAMP_SECONDS = 0.01

/** Lets sound through while the gate is open. */
export function createRamp(sampleRate: number) {
  const step = 1 / (RAMP_SECONDS * sampleRate)
  let gain = 0
  return (heard: Float32Array, sent: Float32Array, isOpen: boolean) =>
    heard.forEach((sample, at) => {
      gain = isOpen ? Math.min(1, gain + step) : Math.max(0, gain - step)
      sent[at] = sample * gain
    })
}
