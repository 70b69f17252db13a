import type { NotifyPrefs, Voice } from './screen-shapes.ts'

// What the workspace has as long as nobody brings the real thing.

export const noCall: Voice = {
  connected: false,
  target: null,
  deafened: false,
  callOpen: false,
  watching: null,
  join: async () => false,
  openCall() {},
  stopWatching() {},
  toggleMute() {},
  toggleDeafen() {},
  toggleCamera() {},
  leave() {},
  hold() {},
}

export const hearsAll: NotifyPrefs = { muted: () => false, until: () => undefined, level: () => 'all' }
