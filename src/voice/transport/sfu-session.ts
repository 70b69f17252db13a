import { createQueue } from '#src/lib/in-turn.ts'
import { askSfu, SfuRefusal, type SfuServer } from './sfu-requests.ts'

/** After so long without a connection it won't come back. */
const LOST_AFTER_MS = 7000

export type RemoteTrack = { readonly sessionId: string; readonly trackName: string }
export type SfuSession = Awaited<ReturnType<typeof openSfuSession>>

/** One connection to the voice server. Its negotiations run one after another. */
export async function openSfuSession(server: SfuServer, iceServers: readonly RTCIceServer[]) {
  const { sessionId } = await askSfu(server, 'POST', 'sessions/new')
  if (!sessionId) throw new SfuRefusal('The voice server gave no session')

  const connection = new RTCPeerConnection({ iceServers: [...iceServers], bundlePolicy: 'max-bundle' })
  const lost = Promise.withResolvers<void>()
  let isOver = false
  function end() {
    isOver = true
    clearTimeout(patience)
    connection.close()
    lost.resolve()
  }
  let patience: ReturnType<typeof setTimeout> | undefined
  connection.addEventListener('connectionstatechange', () => {
    const { connectionState } = connection
    clearTimeout(patience)
    if (connectionState === 'disconnected') patience = setTimeout(end, LOST_AFTER_MS)
    if (connectionState === 'failed' || connectionState === 'closed') end()
  })

  const ask = (method: 'POST' | 'PUT', path: string, body: object) =>
    askSfu(server, method, `sessions/${sessionId}/${path}`, body)

  const enqueue = createQueue()
  const inTurn = <Value>(work: () => Promise<Value>): Promise<Value> =>
    enqueue(async () => {
      if (isOver) throw new Error('This voice session is over')
      return work()
    })
  /** A negotiation that breaks off leaves the connection unusable. */
  const wholly = async <Value>(work: () => Promise<Value>): Promise<Value> => {
    try {
      return await work()
    } catch (error) {
      end()
      throw error
    }
  }

  async function offer(method: 'POST' | 'PUT', path: string, body: () => object): Promise<void> {
    await connection.setLocalDescription()
    const answer = await ask(method, path, { ...body(), sessionDescription: connection.localDescription })
    if (!answer.sessionDescription) throw new SfuRefusal(`${path}: no session description`)
    await connection.setRemoteDescription(answer.sessionDescription)
  }

  return {
    sessionId,
    connection,
    /** Settles when the connection is gone for good. */
    lost: lost.promise,
    end,

    push: (track: MediaStreamTrack, trackName: string, encoding: RTCRtpEncodingParameters) =>
      inTurn(() =>
        wholly(async () => {
          const line = connection.addTransceiver(track, { direction: 'sendonly', sendEncodings: [encoding] })
          // The line has no `mid` before the offer is made.
          await offer('POST', 'tracks/new', () => ({ tracks: [{ location: 'local', trackName, mid: line.mid }] }))
          return line
        }),
      ),

    /** Gives a line for each track, in their order. */
    pull: (tracks: readonly RemoteTrack[]) =>
      inTurn(async () => {
        const wanted = tracks.map(track => ({ location: 'remote', ...track }))
        const answer = await ask('POST', 'tracks/new', { tracks: wanted })
        return wholly(async () => {
          if (answer.sessionDescription) {
            await connection.setRemoteDescription(answer.sessionDescription)
            await connection.setLocalDescription()
            await ask('PUT', 'renegotiate', { sessionDescription: connection.localDescription })
          }
          const lines = connection.getTransceivers()
          return tracks.map((_, at) => lines.find(({ mid }) => mid !== null && mid === answer.tracks?.[at]?.mid))
        })
      }),

    close: (line: RTCRtpTransceiver) =>
      inTurn(() =>
        wholly(async () => {
          const tracks = [{ mid: line.mid }]
          line.stop()
          await offer('PUT', 'tracks/close', () => ({ tracks, force: false }))
        }),
      ),
  }
}
