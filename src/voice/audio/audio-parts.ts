import type { AudioParts } from '../call/audio-shapes.ts'
import { createCallAudio } from './call-audio.ts'
import { rnnoiseMiddleware } from './noise-suppression.ts'
import { createGate } from './voice-gate.ts'
import { playVoiceSound } from './voice-sounds.ts'

/** The page's real sound, for the controller of its calls. */
export const audioParts: AudioParts = { createGate, createCallAudio, playVoiceSound, rnnoiseMiddleware }
