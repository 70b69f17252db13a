/** The gate decides for so many samples at a time. */
export const BLOCK_FRAMES = 1024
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
