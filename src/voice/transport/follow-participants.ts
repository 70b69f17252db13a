import type { VoiceTracks } from '#modules/voice/data.ts'
import type { Stop } from '#src/lib/listeners.ts'
import { SfuParticipant, type ParticipantList } from './participants.ts'
import type { SfuListEntry } from './room-polls.ts'
import { isSfuSessionId } from './sfu-fetch-guard.ts'
import { createTrackPulls, type PulledKind } from './track-pulls.ts'

type Pull = (session: string, trackName: string, onTrack: (track: MediaStreamTrack) => void) => Stop

/** Keeps the participants as the list says, and gets what they send. */
export function followParticipants(joined: ParticipantList, pullTrack: Pull) {
  const pull: Pull = (session, name, onTrack) =>
    isSfuSessionId(session) ? pullTrack(session, name, onTrack) : () => {}

  const pulls = createTrackPulls({
    pull,
    show(session, kind, track) {
      const participant = joined.map.get(session)
      if (!participant) return
      console.info(`[sfu] shows ${participant.name}'s ${kind}: ${track ? 'on' : 'off'}`)
      showTrack(joined, participant, kind, track)
    },
  })

  function tellAudio(participant: SfuParticipant) {
    participant.emit('audioUpdate', { audioEnabled: participant.audioEnabled })
    joined.emit('audioUpdate', participant)
  }

  function pullMic(participant: SfuParticipant, { mic }: VoiceTracks) {
    const isOn = mic !== undefined && isSfuSessionId(participant.id)
    // A muted participant keeps the track, so that they are heard at once when they unmute.
    if (isOn && participant.pulled?.name !== mic) {
      participant.pulled?.stop()
      const stop = pull(participant.id, mic, track => {
        if (participant.pulled?.name !== mic) return
        participant.audioTrack = track
        if (participant.audioEnabled) tellAudio(participant)
      })
      participant.pulled = { name: mic, stop }
    }
    if (participant.audioEnabled === isOn) return
    participant.audioEnabled = isOn
    tellAudio(participant)
  }

  function remove(participant: SfuParticipant) {
    joined.map.delete(participant.id)
    participant.pulled?.stop()
    pulls.drop(participant.id)
    joined.emit('participantLeft', participant)
  }

  function sync({ session, userId, name, tracks }: SfuListEntry) {
    const known = joined.map.get(session)
    const participant = known ?? new SfuParticipant(session, userId, name)
    joined.map.set(session, participant)
    pullMic(participant, tracks)
    participant.listening = tracks.listening === true
    const listing = JSON.stringify(tracks)
    if (listing !== participant.listing) {
      console.info(`[sfu] ${participant.name} lists ${listing}`)
      participant.listing = listing
    }
    pulls.sync(session, tracks)
    if (!known) joined.emit('participantJoined', participant)
  }

  return {
    /** Everybody but oneself. */
    take(others: readonly SfuListEntry[]): void {
      const sessions = new Set(others.map(({ session }) => session))
      // Somebody with a new session is there before the old one goes: they never left.
      for (const entry of others) sync(entry)
      for (const participant of joined.toArray()) if (!sessions.has(participant.id)) remove(participant)
    },
    stop(): void {
      for (const { pulled } of joined.toArray()) pulled?.stop()
      pulls.stopAll()
    },
  }
}

function showTrack(
  joined: ParticipantList,
  participant: SfuParticipant,
  kind: PulledKind,
  track: MediaStreamTrack | undefined,
) {
  if (kind === 'camera') {
    participant.videoTrack = track
    participant.videoEnabled = track !== undefined
    participant.emit('videoUpdate', { videoEnabled: participant.videoEnabled })
    joined.emit('videoUpdate', participant)
    return
  }
  const part = kind === 'screen' ? 'video' : 'audio'
  const { [part]: _, ...others } = participant.screenShareTracks
  participant.screenShareTracks = { ...others, ...(track && { [part]: track }) }
  participant.screenShareEnabled = participant.screenShareTracks.video !== undefined
  participant.emit('screenShareUpdate', { screenShareEnabled: participant.screenShareEnabled })
  joined.emit('screenShareUpdate', participant)
}
