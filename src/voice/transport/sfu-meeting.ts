import type { VoiceTracks } from '#modules/voice/data.ts'
import { backendUrl } from '#src/backend/backend.ts'
import type { Stop } from '#src/lib/listeners.ts'
import { fetchInSession } from '#src/lib/session-scope.ts'
import { Emitter } from './emitter.ts'
import { followParticipants } from './follow-participants.ts'
import { askIceServers } from './ice-servers.ts'
import type { MeetingRoom, MetaEvents, SfuMeeting } from './meeting.ts'
import { createMicrophone } from './microphone.ts'
import { createOwnPictures } from './own-pictures.ts'
import { ParticipantList } from './participants.ts'
import type { SfuListEntry, WatchTracks } from './room-polls.ts'
import { createSfuClient, type Push, type SfuClient, type SfuClientOptions } from './sfu-client.ts'
import { installSfuFetchGuard, isSfuSessionId } from './sfu-fetch-guard.ts'
import { SfuSelf, type LeaveState } from './sfu-self.ts'
import { VoiceJoinError } from './voice-join-error.ts'

/** So long a connection may be gone before the call ends. */
const GIVE_UP_MS = 30_000
/** The server has taken out people who are off the list for longer. */
const OFF_THE_LIST_MS = 4000

export type MeetingOptions = {
  readonly room: MeetingRoom
  readonly user: { readonly id: string; readonly name: string }
  readonly processing: MediaTrackConstraints
  /** Tells the others the session and what can be got from it. */
  readonly announce: (sessionId: string, sending: VoiceTracks) => void
  /** Joins without a microphone rather than not at all. */
  readonly listenOnly?: boolean
  /** A session of this user that stands in the room for the meeting to come. */
  readonly seat?: string
  readonly watch?: WatchTracks
  readonly prefix?: string
  readonly fetch?: typeof fetch
  readonly headers?: Readonly<Record<string, string>>
  readonly openClient?: (options: SfuClientOptions) => SfuClient
}

export function createSfuMeeting(options: MeetingOptions): SfuMeeting {
  const { room, announce, headers } = options
  const prefix = (options.prefix ?? backendUrl('/api/voice/sfu')).replace(/\/$/, '')
  const joinedList = new ParticipantList()
  const meta = new Emitter<MetaEvents>()
  const stops: Stop[] = []
  let client: SfuClient | undefined
  let mic: { readonly push: Push; name?: string } | undefined
  let preparing: Promise<void> | undefined
  let giveUp: ReturnType<typeof setTimeout> | undefined
  let leaving: Promise<void> | undefined
  let leftBecause: unknown
  let isJoined = false
  let isLeft = false
  const firstTrack = Promise.withResolvers<void>()
  firstTrack.promise.catch(() => {}) // the join fails with it

  async function join(): Promise<void> {
    try {
      await connect()
    } catch (error) {
      await leave('failed', error)
      throw error
    }
    if (leftBecause) throw leftBecause
  }

  /** Reaches the voice server, which gets silence until the microphone is open. */
  function prepare(): Promise<void> {
    preparing ??= openClient()
    preparing.catch(() => {}) // the join fails with it
    return preparing
  }

  async function openClient(): Promise<void> {
    stage('start')
    const iceServers = await askIceServers(prefix, options.fetch ?? fetchInSession, headers)
    if (isLeft) return
    const unregister = installSfuFetchGuard({
      prefix,
      room: room.channelId,
      fetcher: options.fetch,
      isLeft: () => isLeft,
      onSessionError: fail,
    })
    stops.push(unregister)
    client = (options.openClient ?? createSfuClient)({
      prefix,
      room: room.channelId,
      headers,
      iceServers,
      onConnection(connection) {
        self.producers = [{ kind: 'audio', getStats: () => connection.getStats() }]
      },
      onState: followState,
      onError: fail,
    })
    stage('ice servers answered')
    pushMic(client)
    // The others are heard as soon as there is a connection.
    if (options.watch) stops.push(options.watch(room, listen))
  }

  async function connect(): Promise<void> {
    await prepare()
    if (!microphone.isBuilt()) await microphone.rebuild()
    if (isLeft) return
    stage('audio built')
    await firstTrack.promise
    if (isLeft) return
    stage('first track sent')
    isJoined = true
    announceTracks()
    await applyEncodings()
  }

  function pushMic(to: SfuClient) {
    const push = to.push({
      track: microphone.track(),
      encoding: { active: true }, // while muted it is silence that is sent
      onError: fail,
      onSent({ sessionId, trackName }) {
        if (!isSfuSessionId(sessionId)) return fail(new VoiceJoinError("Voice server didn't return a session ID."))
        const isNew = sessionId !== self.peerId
        self.peerId = sessionId
        ownSessions.add(sessionId)
        if (mic) mic.name = trackName
        if (isNew) announceTracks()
        firstTrack.resolve()
      },
    })
    mic = { push }
  }

  function followState(state: RTCPeerConnectionState) {
    const isAway = state === 'failed' || state === 'disconnected'
    if (state === 'connected') {
      clearTimeout(giveUp)
      giveUp = undefined
    }
    if (isAway) giveUp ??= setTimeout(() => void leave('failed'), GIVE_UP_MS)
    meta.emit('socketConnectionUpdate', { state: isAway ? 'reconnecting' : state })
  }

  const sending = (): VoiceTracks => ({
    ...(self.listening && { listening: true }),
    ...(self.audioEnabled && mic?.name !== undefined && { mic: mic.name }),
    ...pictures.sending(),
  })

  function announceTracks(): void {
    if (!isJoined || isLeft) return
    const tracks = sending()
    console.info(`[sfu] sending ${JSON.stringify(tracks)}`)
    announce(self.peerId, tracks)
  }

  /** The server takes the microphone only with sound in it, so it is paused no earlier than it has joined. */
  async function applyEncodings(): Promise<void> {
    if (!isJoined) return
    await mic?.push.setActive(self.audioEnabled).catch((error: unknown) => {
      console.warn("[sfu] couldn't pause or resume the microphone", error) // nothing of a muted one is heard anyway
    })
  }

  async function setMic(on: boolean): Promise<void> {
    if (on === self.audioEnabled || (on && self.listening)) return
    self.audioEnabled = on
    microphone.follow()
    const applied = applyEncodings()
    self.emit('audioUpdate', { audioEnabled: on })
    announceTracks()
    await applied
  }

  async function unlisten(): Promise<void> {
    if (!self.listening) return
    await microphone.rebuild(true)
    self.emit('listeningUpdate', { listening: self.listening })
    await setMic(true)
  }

  /** Earlier ones stay listed for a while. */
  const ownSessions = new Set([options.seat])
  let latest: readonly SfuListEntry[] = []
  let lastSeen = ''
  let check: ReturnType<typeof setTimeout> | undefined

  function listen(list: readonly SfuListEntry[]): void {
    if (isLeft) return
    latest = list
    if (isListed()) lastSeen = self.peerId
    else if (lastSeen && lastSeen === self.peerId && check === undefined) {
      console.info('[sfu] off the list: checking')
      announceTracks()
      check = setTimeout(() => {
        check = undefined
        if (lastSeen === self.peerId && !isListed()) void leave('kicked')
      }, OFF_THE_LIST_MS)
    }
    others.take(list.filter(({ session }) => !ownSessions.has(session)))
  }
  const isListed = () => latest.some(({ session }) => session === self.peerId)

  function leave(state: LeaveState = 'left', error?: unknown): Promise<void> {
    leaving ??= end(state, error)
    return leaving
  }

  async function end(state: LeaveState, error: unknown): Promise<void> {
    console.info(`[sfu] leaving: ${state}`)
    isLeft = true
    leftBecause = error
    firstTrack.reject(error ?? new VoiceJoinError('Left voice before connecting.'))
    clearTimeout(giveUp)
    clearTimeout(check)
    others.stop()
    pictures.close(error)
    client?.close()
    for (const stop of stops) stop()
    await microphone.close()
    self.emit('roomLeft', { state, ...(error !== undefined && { error }) })
  }

  const fail = (error: unknown) => void leave('failed', error)

  const meeting: SfuMeeting = {
    room,
    participants: { joined: joinedList },
    meta,
    get self() {
      return self
    },
    get joined() {
      return isJoined
    },
    get left() {
      return isLeft
    },
    prepare,
    join,
    leave,
    fail,
    setMic,
    unlisten,
    setCamera: on => pictures.setCamera(on),
    setShare: on => pictures.setShare(on),
    rebuild: reopen => microphone.rebuild(reopen),
    sending,
    announceTracks,
  }
  const self = new SfuSelf(options.user, meeting)
  self.processing = options.processing
  const microphone = createMicrophone({
    self,
    mayListen: () => options.listenOnly === true && !isJoined,
    isLeft: () => isLeft,
    onTrack: track => mic?.push.replace(track),
    onLost() {
      void setMic(false)
      self.emit('listeningUpdate', { listening: true })
      announceTracks()
    },
  })
  const pictures = createOwnPictures({ self, client: () => client, isLeft: () => isLeft, announce: announceTracks })
  const others = followParticipants(joinedList, (sessionId, trackName, onTrack) =>
    client ? client.pull({ sessionId, trackName }, onTrack) : () => {},
  )
  return meeting
}

const stage = (name: string) => console.info(`[sfu] join: ${name}`)
