import type { Voice } from './screen-shapes.ts'

/** What the workspace has as long as there are no calls. */
export const noCall: Voice = {
  connected: false,
  target: null,
  deafened: false,
  callOpen: false,
  watching: null,
  join: async () => false,
  call: async () => {},
  openCall() {},
  stopWatching() {},
  toggleMute() {},
  toggleDeafen() {},
  toggleCamera() {},
  leave() {},
  hold() {},
}
