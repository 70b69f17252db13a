import { createListeners } from '#src/lib/listeners.ts'
import type { HoldKey, VoiceGate, VoiceGateConfig } from '../call/audio-shapes.ts'
import { BLOCK_FRAMES, createRamp, VOICE_HOLD_MS } from './gate-ramp.ts'
import type { GateOrder, HeardBlock } from './gate-worklet.ts'
// oxlint-disable-next-line import/default -- the build gives the file's address
import workletUrl from './gate-worklet.ts?worker&url'
import { blockLevel, SILENCE } from './levels.ts'

const MONO: AudioWorkletNodeOptions = { channelCount: 1, channelCountMode: 'explicit', outputChannelCount: [1] }
/** How long voices pass while the page hangs, which then notices nobody who mutes. */
const VOICE_TRUST_MS = 1000
/** The same while a key is held, if the release delay isn't longer. */
const KEY_TRUST_MS = 100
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

  /** Decides for a block that is so loud. */
  function hear(loudness: number): boolean {
    level = loudness
    noiseFloor += (level - noiseFloor) * followingShare(level, noiseFloor, threshold())
    talking = isOpen(performance.now())
    listeners.tell(level, talking, threshold())
    return talking
  }

  /** For how long the gate goes on without another word from the page, in ms. */
  function trust(): number {
    if (held['push-to-mute']) return -Infinity
    if (config.mode === 'voice') return VOICE_TRUST_MS
    if (held['push-to-talk']) return Math.max(KEY_TRUST_MS, config.releaseDelay)
    return releasedUntil - performance.now()
  }

  /** The page only gives orders: sound that went through it would break up whenever it is busy. */
  async function besidePage(context: AudioContext): Promise<AudioNode> {
    await context.audioWorklet.addModule(workletUrl)
    const node = new AudioWorkletNode(context, 'gate', MONO)
    let until = -Infinity
    node.port.onmessage = ({ data: { level: loudness, end } }: MessageEvent<HeardBlock>) => {
      hear(loudness)
      const isReleased = config.mode === 'push-to-talk' && !held['push-to-talk']
      const latest = end + trust() / 1000
      until = isReleased ? Math.min(until, latest) : latest // a page that hung hears of the key too late
      const order: GateOrder = config.mode === 'voice' ? { until, threshold: threshold() } : { until }
      node.port.postMessage(order)
    }
    return node
  }

  /** Where there is no worklet, or it can't be loaded. */
  function throughPage(context: AudioContext): AudioNode {
    const node = context.createScriptProcessor(BLOCK_FRAMES, 1, 1)
    const ramp = createRamp(context.sampleRate)
    node.onaudioprocess = ({ inputBuffer, outputBuffer }) => {
      const heard = inputBuffer.getChannelData(0)
      ramp(heard, outputBuffer.getChannelData(0), hear(blockLevel(heard)))
    }
    return node
  }

  return {
    middleware(context) {
      if (!context.audioWorklet) return throughPage(context)
      return besidePage(context).catch((error: unknown) => {
        console.warn('[voice] the gate goes through the page', error)
        return throughPage(context)
      })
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
