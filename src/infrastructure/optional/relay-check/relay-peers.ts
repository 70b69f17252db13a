import { MESSAGE_BYTES } from './relay-exchange-result.ts'

const MOST_WAITING_CANDIDATES = 8
const LOST: ReadonlySet<RTCPeerConnectionState> = new Set(['failed', 'closed', 'disconnected'])

/** A check under way. */
export type RelayCheck = {
  /** Takes the listeners away. */
  readonly ended: AbortSignal
  readonly fail: (cause?: unknown) => void
  readonly onProgress: (sentence: string) => void
  readonly closeLater: <Opened extends { close(): void }>(one: Opened) => Opened
}

export type RelayPeer = {
  readonly connection: RTCPeerConnection
  readonly message: Uint8Array<ArrayBuffer>
  /** Candidates that came before the other side was known. */
  readonly waiting: RTCIceCandidate[]
  /** The other's message has come. */
  accepted: boolean
}

export const relayPeer = (iceServers: RTCIceServer[], { closeLater }: RelayCheck): RelayPeer => ({
  connection: closeLater(new RTCPeerConnection({ iceServers, iceTransportPolicy: 'relay', iceCandidatePoolSize: 0 })),
  message: crypto.getRandomValues(new Uint8Array(MESSAGE_BYTES)),
  waiting: [],
  accepted: false,
})

/** Joins two peers by one channel. Once they are closed, each step of it fails. */
export async function connectPeers(first: RelayPeer, second: RelayPeer, check: RelayCheck): Promise<void> {
  const { fail, closeLater, ended } = check
  passCandidates(first, second, check)
  passCandidates(second, first, check)
  const channel = closeLater(first.connection.createDataChannel('relay-check', { ordered: true, maxRetransmits: 0 }))
  exchangeOn(channel, first, second, check)
  let hasChannel = false
  const takeChannel = ({ channel: arrived }: RTCDataChannelEvent) => {
    closeLater(arrived)
    if (hasChannel) return fail()
    hasChannel = true
    exchangeOn(arrived, second, first, check)
  }
  second.connection.addEventListener('datachannel', takeChannel, { signal: ended })
  const refuseChannel = ({ channel: arrived }: RTCDataChannelEvent) => fail(closeLater(arrived).label)
  first.connection.addEventListener('datachannel', refuseChannel, { signal: ended })

  check.onProgress('Connecting two local peers with relay-only ICE over TLS…')
  await first.connection.setLocalDescription(await first.connection.createOffer())
  await describe(first, second)
  await second.connection.setLocalDescription(await second.connection.createAnswer())
  await describe(second, first)
}

async function describe({ connection }: RelayPeer, other: RelayPeer): Promise<void> {
  if (!connection.localDescription) throw new Error('A peer has no description.')
  await other.connection.setRemoteDescription(connection.localDescription)
  await Promise.all(other.waiting.splice(0).map(candidate => other.connection.addIceCandidate(candidate)))
}

/** Only the relay's candidates count: through another, the peers would meet without it. */
function passCandidates({ connection }: RelayPeer, other: RelayPeer, { fail, ended }: RelayCheck): void {
  const pass = ({ candidate }: RTCPeerConnectionIceEvent) => {
    if (!candidate?.candidate) return
    if (candidate.type !== 'relay') fail()
    else if (other.connection.remoteDescription) other.connection.addIceCandidate(candidate).catch(fail)
    else if (other.waiting.push(candidate) > MOST_WAITING_CANDIDATES) fail()
  }
  const noticeLoss = () => LOST.has(connection.connectionState) && fail(connection.connectionState)
  connection.addEventListener('icecandidate', pass, { signal: ended })
  connection.addEventListener('connectionstatechange', noticeLoss, { signal: ended })
}

function exchangeOn(
  channel: RTCDataChannel,
  own: RelayPeer,
  other: RelayPeer,
  { ended, fail, onProgress }: RelayCheck,
): void {
  channel.binaryType = 'arraybuffer'
  const send = () => {
    onProgress('Exchanging two small synthetic messages through the relay…')
    channel.send(own.message)
  }
  const accept = ({ data }: MessageEvent<unknown>) => {
    if (own.accepted || !isSame(data, other.message)) return fail()
    own.accepted = true
  }
  channel.addEventListener('open', send, { signal: ended })
  channel.addEventListener('message', accept, { signal: ended })
  channel.addEventListener('error', fail, { signal: ended })
  channel.addEventListener('close', fail, { signal: ended })
}

function isSame(data: unknown, expected: Uint8Array): boolean {
  if (!(data instanceof ArrayBuffer) || data.byteLength !== expected.length) return false
  return new Uint8Array(data).every((byte, index) => byte === expected[index])
}
