// The screens of a call that has begun, which load together.
export { KitCall, KitCallRow } from './kit-call.tsx'
export { KitCamera } from './kit-camera.tsx'
export { KitSpeaking } from './kit-speaking.tsx'
export { KitStream } from './kit-stream.tsx'
