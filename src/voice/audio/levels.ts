/** dB */
export const SILENCE = -100
/** Of an analyser, in samples. */
export const LEVEL_WINDOW = 512

/** How loud a stretch of sound is, in dB. */
export const blockLevel = (samples: Float32Array): number =>
  Math.max(SILENCE, 20 * Math.log10(loudness(samples) || 1e-10))

/** How loud it is what an analyser hears, in dB. The buffer is the caller's, so that none is made for each frame. */
export function analyserLevel(analyser: AnalyserNode, buffer: Float32Array<ArrayBuffer>): number {
  analyser.getFloatTimeDomainData(buffer)
  return blockLevel(buffer)
}

/** How far a ring or a bar shows a level: from 0, where speech begins, to 1. */
export const levelFraction = (level: number): number => Math.min(1, Math.max(0, (level + 55) / 35))

function loudness(samples: Float32Array): number {
  let sum = 0
  for (const sample of samples) sum += sample * sample
  return Math.sqrt(sum / samples.length)
}
