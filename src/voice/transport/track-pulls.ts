import type { VoiceTracks } from '#modules/voice/data.ts'
import type { Stop } from '#src/lib/listeners.ts'

export const PULLED_KINDS = ['camera', 'screen', 'screenAudio'] as const
export type PulledKind = (typeof PULLED_KINDS)[number]

type Pulled = { readonly name: string; stop: Stop; track?: MediaStreamTrack }
type Session = {
  tracks: VoiceTracks
  readonly pulled: Map<PulledKind, Pulled>
  readonly shown: Map<PulledKind, MediaStreamTrack>
}

type TrackPullsOptions = {
  readonly pull: (session: string, trackName: string, onTrack: (track: MediaStreamTrack) => void) => Stop
  readonly show: (session: string, kind: PulledKind, track: MediaStreamTrack | undefined) => void
}

/** Gets the cameras and screens that others list. What they stop for a while needs no new pull when it comes back. */
export function createTrackPulls({ pull, show }: TrackPullsOptions) {
  const sessions = new Map<string, Session>()

  function showTrack(id: string, session: Session, kind: PulledKind, track: MediaStreamTrack | undefined) {
    if (session.shown.get(kind) === track) return
    if (track) session.shown.set(kind, track)
    else session.shown.delete(kind)
    show(id, kind, track)
  }

  function syncKind(id: string, session: Session, kind: PulledKind) {
    const name = session.tracks[kind]
    const known = session.pulled.get(kind)
    if (name === undefined || name === known?.name) {
      return showTrack(id, session, kind, name === undefined ? undefined : known?.track)
    }
    known?.stop()
    showTrack(id, session, kind, undefined)
    const next: Pulled = { name, stop() {} }
    session.pulled.set(kind, next)
    next.stop = pull(id, name, track => {
      next.track = track
      if (session.pulled.get(kind) === next && session.tracks[kind] === name) showTrack(id, session, kind, track)
    })
  }

  function drop(id: string) {
    for (const { stop } of sessions.get(id)?.pulled.values() ?? []) stop()
    sessions.delete(id)
  }

  return {
    sync(id: string, tracks: VoiceTracks) {
      const session = sessions.get(id) ?? { tracks, pulled: new Map(), shown: new Map() }
      sessions.set(id, session)
      session.tracks = tracks
      for (const kind of PULLED_KINDS) syncKind(id, session, kind)
    },
    drop,
    stopAll: () => [...sessions.keys()].forEach(drop),
  }
}
