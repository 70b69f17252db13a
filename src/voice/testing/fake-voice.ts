import { Emitter } from '../transport/emitter.ts'
import type { MetaEvents, SfuMeeting } from '../transport/meeting.ts'
import { ParticipantList } from '../transport/participants.ts'
import { SfuSelf } from '../transport/sfu-self.ts'
import type { VoiceGate } from '../call/audio-shapes.ts'
import type { VoiceSnapshot } from '../call/voice-snapshot.ts'

/** A joined meeting that sends nothing: tests add people to its list and emit its events. */
export function fakeMeeting(fields: Partial<SfuMeeting> = {}): SfuMeeting {
  const nothing = async () => {}
  const meeting: SfuMeeting = {
    room: { channelId: 'c-1', serverId: 's-1' },
    participants: { joined: new ParticipantList() },
    meta: new Emitter<MetaEvents>(),
    joined: true,
    left: false,
    prepare: nothing,
    join: nothing,
    leave: nothing,
    fail() {},
    async setMic(on) {
      self.audioEnabled = on
      self.emit('audioUpdate', { audioEnabled: on })
    },
    unlisten: nothing,
    setCamera: nothing,
    setShare: nothing,
    rebuild: nothing,
    sending: () => ({}),
    announceTracks() {},
    get self() {
      return self
    },
    ...fields,
  }
  const self = new SfuSelf({ id: 'me', name: 'Mara' }, meeting)
  return meeting
}

const gate: VoiceGate = {
  middleware: context => context.createGain(),
  configure() {},
  hold() {},
  talking: false,
  sent: -100,
  onLevel: () => () => {},
}

/** Nobody is in a call, unless the fields say so. */
export function fakeVoice(fields: Partial<VoiceSnapshot> = {}): VoiceSnapshot {
  return {
    target: null,
    connected: false,
    reconnecting: false,
    deafened: false,
    selfMuted: false,
    listening: false,
    serverMuted: false,
    serverDeafened: false,
    gate,
    level: () => -100,
    sharing: false,
    canShare: false,
    canVideo: false,
    openingShare: false,
    watching: null,
    callOpen: false,
    calling: null,
    awaited: null,
    dialing: null,
    answering: false,
    leftBy: null,
    failed: null,
    join: async () => true,
    leave: async () => {},
    toggleMute() {},
    toggleDeafen() {},
    toggleCamera() {},
    toggleShare() {},
    hold() {},
    watch() {},
    stopWatching() {},
    openCall() {},
    dismissFailed() {},
    call: async () => true,
    answer: async () => true,
    awaitAnswer() {},
    ...fields,
  }
}
