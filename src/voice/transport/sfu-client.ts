import { randomId } from '#core/random-id.ts'
import type { Stop } from '#src/lib/listeners.ts'
import { SfuRefusal, type SfuServer } from './sfu-requests.ts'
import { openSfuSession, type RemoteTrack, type SfuSession } from './sfu-session.ts'
import { VoiceJoinError } from './voice-join-error.ts'

const FIRST_PAUSE_MS = 250
const LONGEST_PAUSE_MS = 10_000
const PAUSE_GROWTH = 1.1
const FIRST_BYTES_MS = 20
const FIRST_PULL_PAUSE_MS = 1000

export type SfuClientOptions = SfuServer & {
  readonly iceServers: readonly RTCIceServer[]
  /** Called with each new connection; it replaces the one before. */
  readonly onConnection: (connection: RTCPeerConnection) => void
  readonly onState: (state: RTCPeerConnectionState) => void
  /** There won't be another connection. */
  readonly onError: (error: unknown) => void
}

/** A track that is sent, over all connections. */
export type Push = {
  readonly replace: (track: MediaStreamTrack) => void
  /** An inactive track stays known to the others, and nothing of it is sent. */
  readonly setActive: (active: boolean) => Promise<void>
  readonly stop: Stop
}
type PushOptions = {
  readonly track: MediaStreamTrack
  readonly encoding: RTCRtpEncodingParameters
  /** Others can get the track from now on. Called again with each new session; the name stays. */
  readonly onSent: (sent: RemoteTrack) => void
  readonly onError: (error: unknown) => void
}

export type SfuClient = {
  readonly push: (options: PushOptions) => Push
  readonly pull: (track: RemoteTrack, onTrack: (track: MediaStreamTrack) => void) => Stop
  readonly close: Stop
}

type Sent = PushOptions & {
  readonly name: string
  current: MediaStreamTrack
  encoding: RTCRtpEncodingParameters
  line?: RTCRtpTransceiver
}
type Got = {
  readonly track: RemoteTrack
  readonly onTrack: (track: MediaStreamTrack) => void
  line?: RTCRtpTransceiver
  /** Waits for its connection's next request. */
  isWanted: boolean
}

/** Sends and gets tracks through the voice server, and connects anew when the connection is lost. */
export function createSfuClient(options: SfuClientOptions): SfuClient {
  const sent = new Set<Sent>()
  const got = new Set<Got>()
  let session: SfuSession | undefined
  let isClosed = false

  async function stayConnected() {
    let pause = FIRST_PAUSE_MS
    while (!isClosed) {
      try {
        const opened = await openSfuSession(options, options.iceServers)
        if (isClosed) return opened.end()
        opened.connection.addEventListener('connectionstatechange', () => {
          if (isClosed) return
          if (opened.connection.connectionState === 'connected') pause = FIRST_PAUSE_MS
          options.onState(opened.connection.connectionState)
        })
        session = opened
        options.onConnection(opened.connection)
        for (const one of sent) void publish(one, opened)
        for (const one of got) one.isWanted = true
        fetchWanted(opened)
        await opened.lost
        session = undefined
        for (const one of [...sent, ...got]) one.line = undefined
        if (!isClosed) options.onState('disconnected')
      } catch (error) {
        if (isClosed) return
        if (isFinal(error)) return options.onError(error)
      }
      await after(pause)
      pause = Math.min(pause * PAUSE_GROWTH, LONGEST_PAUSE_MS)
    }
  }

  async function publish(one: Sent, on: SfuSession) {
    try {
      const line = await on.push(one.current, one.name, one.encoding)
      if (!sent.has(one)) return await on.close(line)
      one.line = line
      if (line.sender.track !== one.current) await line.sender.replaceTrack(one.current)
      await activate(one)
      await firstBytes(line.sender, () => sent.has(one) && session === on && one.encoding.active !== false)
      if (sent.has(one) && session === on) one.onSent({ sessionId: on.sessionId, trackName: one.name })
    } catch (error) {
      // Anything else is tried again with the next session.
      if (!(error instanceof SfuRefusal) || !sent.delete(one)) return
      one.onError(error)
    }
  }

  function fetchWanted(on: SfuSession) {
    const wanted = [...got].filter(one => one.isWanted)
    for (const one of wanted) one.isWanted = false
    void fetchTracks(wanted, on)
  }

  async function fetchTracks(tracks: readonly Got[], on: SfuSession, pause = FIRST_PULL_PAUSE_MS): Promise<void> {
    const wanted = tracks.filter(one => got.has(one))
    if (wanted.length === 0 || session !== on) return
    /** Its sender may have a new session soon, or be gone. Nobody else waits for it. */
    const tryLater = (one: Got) =>
      void after(pause).then(() => fetchTracks([one], on, Math.min(pause * 2, LONGEST_PAUSE_MS)))
    try {
      const lines = await on.pull(wanted.map(({ track }) => track))
      for (const [at, one] of wanted.entries()) {
        const line = lines[at]
        if (line && !got.has(one)) void on.close(line).catch(ignore)
        else if (line) {
          one.line = line
          one.onTrack(line.receiver.track)
        } else tryLater(one)
      }
    } catch {
      // One that is gone spoils the request for all. The newest come first: they are back after a lost connection.
      const half = wanted.length >> 1
      if (half === 0) return wanted.forEach(tryLater)
      await fetchTracks(wanted.slice(half), on)
      await fetchTracks(wanted.slice(0, half), on)
    }
  }

  void stayConnected()

  return {
    push(wanted) {
      const one: Sent = { ...wanted, name: randomId(), current: wanted.track }
      sent.add(one)
      if (session) void publish(one, session)
      return {
        replace(track) {
          one.current = track
          void one.line?.sender.replaceTrack(track).catch(ignore)
        },
        async setActive(active) {
          one.encoding = { ...one.encoding, active }
          await activate(one)
        },
        stop() {
          if (sent.delete(one) && one.line) void session?.close(one.line).catch(ignore)
        },
      }
    },

    pull(track, onTrack) {
      const one: Got = { track, onTrack, isWanted: true }
      got.add(one)
      // Those that are asked for at the same moment go into one request.
      queueMicrotask(() => session && fetchWanted(session))
      return () => {
        if (got.delete(one) && one.line) void session?.close(one.line).catch(ignore)
      }
    },

    close() {
      isClosed = true
      sent.clear()
      got.clear()
      session?.end()
    },
  }
}

const isFinal = (error: unknown) => error instanceof VoiceJoinError || (error instanceof SfuRefusal && error.isFinal)

async function activate({ line, encoding }: Sent): Promise<void> {
  const parameters = line?.sender.getParameters()
  const active = encoding.active !== false
  if (!line || !parameters?.encodings.some(one => one.active !== active)) return
  for (const one of parameters.encodings) one.active = active
  await line.sender.setParameters(parameters)
}

async function firstBytes(sender: RTCRtpSender, isExpected: () => boolean): Promise<void> {
  while (isExpected()) {
    const reports = Array.from((await sender.getStats()).values())
    if (reports.some(({ type, bytesSent }) => type === 'outbound-rtp' && bytesSent > 0)) return
    await after(FIRST_BYTES_MS)
  }
}

const after = (ms: number) => new Promise<void>(resolve => setTimeout(resolve, ms))
/** The next session makes up for it. */
const ignore = () => {}
