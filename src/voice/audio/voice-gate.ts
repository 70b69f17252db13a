import { createListeners } from '#src/lib/listeners.ts'
import type { HoldKey, VoiceGate, VoiceGateConfig } from '../call/audio-shapes.ts'
import { blockLevel, SILENCE } from './levels.ts'

const BLOCK_FRAMES = 1024
/** A full swing between closed and open, in seconds: shorter ones click. */
const RAMP_SECONDS = 0.01
/** How long the gate stays open after the last loud block. */
const VOICE_HOLD_MS = 300
/** How far above the room's noise a voice begins. */
const NOISE_MARGIN = 10
const LOWEST_AUTO_THRESHOLD = -70

/** Lets the microphone through while somebody speaks or holds the key. */
export function createGate(): VoiceGate {
  let config: VoiceGateConfig = { mode: 'voice', auto: true, threshold: -50, releaseDelay: 200 }
  const held: Record<HoldKey, boolean> = { 'push-to-talk': false, 'push-to-mute': false }
  let releasedUntil = 0
  let voiceUntil = 0
  let noiseFloor = -60
  let level = SILENCE
  let talking = false
  const listeners = createListeners<[level: number, talking: boolean, threshold: number]>()

  const threshold = () => (config.auto ? Math.max(LOWEST_AUTO_THRESHOLD, noiseFloor + NOISE_MARGIN) : config.threshold)

  function isOpen(now: number): boolean {
    if (held['push-to-mute']) return false
    if (config.mode === 'push-to-talk') return held['push-to-talk'] || now < releasedUntil
    if (level > threshold()) voiceUntil = now + VOICE_HOLD_MS
    return now < voiceUntil
  }

  function hear(samples: Float32Array): void {
    level = blockLevel(samples)
    noiseFloor += (level - noiseFloor) * followingShare(level, noiseFloor, threshold())
    talking = isOpen(performance.now())
    listeners.tell(level, talking, threshold())
  }

  return {
    middleware(context) {
      // A worklet would decide in another thread, where neither keys nor settings are known.
      const node = context.createScriptProcessor(BLOCK_FRAMES, 1, 1)
      const step = 1 / (RAMP_SECONDS * context.sampleRate)
      let gain = 0
      node.onaudioprocess = ({ inputBuffer, outputBuffer }) => {
        const heard = inputBuffer.getChannelData(0)
        const sent = outputBuffer.getChannelData(0)
        hear(heard)
        for (const [at, sample] of heard.entries()) {
          gain = talking ? Math.min(1, gain + step) : Math.max(0, gain - step)
          sent[at] = sample * gain
        }
      }
      return node
    },
    configure(next) {
      config = next
    },
    hold(key, down) {
      if (key === 'push-to-talk' && held[key] && !down) releasedUntil = performance.now() + config.releaseDelay
      held[key] = down
    },
    get talking() {
      return talking
    },
    get sent() {
      return talking ? level : SILENCE
    },
    onLevel: listeners.add,
  }
}

/** The noise floor falls at once with the room's noise, rises slowly with it, and hardly with a voice. */
function followingShare(level: number, noiseFloor: number, threshold: number): number {
  if (level < noiseFloor) return 0.2
  return level < threshold ? 0.002 : 0.0001
}
