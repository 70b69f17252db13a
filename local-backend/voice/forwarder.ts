import {
  PictureLossIndication,
  RTCPeerConnection,
  RTCRtpCodecParameters,
  RtcpPayloadSpecificFeedback,
  type RTCRtpTransceiver,
} from 'werift'

type Description = { readonly type: 'offer' | 'answer'; readonly sdp: string }
type Session = {
  readonly connection: RTCPeerConnection
  /** What the page sends, by track name. */
  readonly sent: Map<string, RTCRtpTransceiver>
  /** What it gets: by line (`mid`), how to end it. */
  readonly got: Map<string, () => void>
}

// Chromium's own payload types.
const OPUS = new RTCRtpCodecParameters({ mimeType: 'audio/opus', clockRate: 48000, channels: 2, payloadType: 111 })
const rtcpFeedback = [{ type: 'nack' }, { type: 'nack', parameter: 'pli' }]
const VP8 = new RTCRtpCodecParameters({ mimeType: 'video/VP8', clockRate: 90000, payloadType: 96, rtcpFeedback })

/** A page that hasn't connected by then has left before it began. */
const MAX_CONNECTING_MS = 30_000

export type Forwarder = ReturnType<typeof createForwarder>

/**
 * Passes the sound and pictures of calls on between the pages of one machine, without decoding them. `onEnd` hears of
 * each session that is over.
 */
export function createForwarder(onEnd: (sessionId: string) => void) {
  const sessions = new Map<string, Session>()
  const sessionOf = (id: string) => sessions.get(id) ?? fail(`No voice session ${id}`)

  function open(sessionId: string): void {
    const connection = new RTCPeerConnection({
      iceServers: [], // the default asks a public server for this machine's address
      iceAdditionalHostAddresses: ['127.0.0.1'],
      iceUseIpv6: false,
      bundlePolicy: 'max-bundle',
      codecs: { audio: [OPUS], video: [VP8] },
      headerExtensions: { audio: [], video: [] }, // numbers other than Chromium's would crash its page
    })
    connection.connectionStateChange.subscribe(state => {
      if (state === 'failed' || state === 'closed') void close(sessionId)
    })
    const isConnected = () => connection.connectionState === 'connected'
    setTimeout(() => isConnected() || void close(sessionId), MAX_CONNECTING_MS).unref()
    sessions.set(sessionId, { connection, sent: new Map(), got: new Map() })
  }

  async function push(id: string, offer: Description, tracks: readonly { trackName: string; mid: string }[]) {
    const { connection, sent } = sessionOf(id)
    const sessionDescription = await answer(connection, offer)
    for (const { trackName, mid } of tracks) {
      sent.set(trackName, connection.getTransceivers().find(line => line.mid === mid) ?? fail(`No line ${mid}`))
    }
    return { sessionDescription, tracks }
  }

  async function pull(id: string, tracks: readonly { sessionId: string; trackName: string }[]) {
    const { connection, got } = sessionOf(id)
    const sources = tracks.flatMap(({ sessionId, trackName }) => sessions.get(sessionId)?.sent.get(trackName) ?? [])
    if (sources.length < tracks.length) return NOBODY_SENDS
    const lines = sources.map(source => {
      const line = connection.addTransceiver(source.kind, { direction: 'sendonly' })
      return { line, end: forward(source, line) }
    })
    await connection.setLocalDescription(await connection.createOffer())
    for (const { line, end } of lines) got.set(line.mid ?? '', end)
    return {
      requiresImmediateRenegotiation: true,
      sessionDescription: { type: 'offer', sdp: connection.localDescription?.sdp },
      tracks: tracks.map((track, at) => ({ ...track, mid: lines[at]?.line.mid })),
    }
  }

  async function renegotiate(id: string, { sdp }: Description) {
    await sessionOf(id).connection.setRemoteDescription({ type: 'answer', sdp: withoutAddresses(sdp) })
    return {}
  }

  async function closeTracks(id: string, offer: Description, tracks: readonly { mid: string }[]) {
    const { connection, sent, got } = sessionOf(id)
    for (const { mid } of tracks) {
      got.get(mid)?.()
      got.delete(mid)
      for (const [name, line] of sent) if (line.mid === mid) sent.delete(name)
    }
    return { sessionDescription: await answer(connection, offer) }
  }

  async function close(id: string) {
    const session = sessions.get(id)
    if (!session) return
    sessions.delete(id)
    onEnd(id)
    for (const end of session.got.values()) end()
    await session.connection.close()
  }

  /** Ends the sessions that nobody knows any more. */
  function keep(isKnown: (sessionId: string) => boolean) {
    for (const id of sessions.keys()) if (!isKnown(id)) void close(id)
  }

  const stop = () => Promise.all([...sessions.keys()].map(close))
  return { open, push, pull, renegotiate, closeTracks, keep, stop }
}

export const NOBODY_SENDS = { errorCode: 'not_found', errorDescription: 'Nobody sends this track' }

async function answer(connection: RTCPeerConnection, offer: Description): Promise<Description> {
  await connection.setRemoteDescription({ type: 'offer', sdp: withoutAddresses(offer.sdp) })
  await connection.setLocalDescription(await connection.createAnswer())
  const bundle = /^a=group:BUNDLE.*$/m // werift's names closed lines too, and the page refuses that
  const sdp = connection.localDescription?.sdp.replace(bundle, bundle.exec(offer.sdp)?.[0] ?? '') ?? ''
  return { type: 'answer', sdp: sdp.replace(/^a=rtpmap:96 VP8.*\r\n/gm, `$&${BITRATES}`) }
}

/**
 * Nothing measures the connection. A page that hears nothing begins with 300 kbit/s, and after a minute sends so fast
 * that large pictures get lost.
 */
const BITRATES = 'a=fmtp:96 x-google-start-bitrate=4000;x-google-min-bitrate=3500;x-google-max-bitrate=4000\r\n'

/** Pages may hide their addresses behind names. Their first packet shows them anyway. */
const withoutAddresses = (sdp: string) => sdp.replace(/^a=candidate:.*\r\n/gm, '')

/** Sends what arrives on one line out on another. Returns how to end it. */
function forward({ receiver }: RTCRtpTransceiver, { sender }: RTCRtpTransceiver) {
  const { track } = receiver
  // `sendRtp` changes the packet, and fails when the page has gone.
  const packets = track.onReceiveRtp.subscribe(packet => void sender.sendRtp(packet.clone()).catch(() => {}))
  // Whoever begins to watch asks for a whole picture. The sender's own event misses it if that page sends video too.
  const wishes = sender.dtlsTransport.onRtcp.subscribe(packet => {
    const wish = packet instanceof RtcpPayloadSpecificFeedback && packet.feedback
    if (!(wish instanceof PictureLossIndication) || wish.mediaSsrc !== sender.ssrc) return
    if (track.ssrc) receiver.sendRtcpPLI(track.ssrc).catch(() => {}) // the next wish comes soon
  })
  return () => [packets, wishes].forEach(one => one.unSubscribe())
}

function fail(message: string): never {
  throw new Error(message)
}
