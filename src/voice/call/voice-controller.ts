import { consequenceOf } from '#core/contract.ts'
import { randomId } from '#core/random-id.ts'
import { defaultToaster } from '#kit/overlays/toast/toaster.ts'
import { voice } from '#modules/voice/contract.ts'
import type { VoiceTracks } from '#modules/voice/data.ts'
import { getPreferences, subscribePreferences } from '#src/host/preferences/preferences.ts'
import { onceAgreed } from '#src/lib/asked-first.ts'
import { inTime } from '#src/lib/in-time.ts'
import type { Stop } from '#src/lib/listeners.ts'
import { SILENCE } from '../audio/levels.ts'
import { hear } from '../transport/emitter.ts'
import type { SfuMeeting } from '../transport/meeting.ts'
import { watchSfuTracks } from '../transport/room-polls.ts'
import type { MeetingOptions } from '../transport/sfu-meeting.ts'
import type { SelfEvents } from '../transport/sfu-self.ts'
import type { VoiceClient } from '../transport/voice-client.ts'
import { VoiceJoinError } from '../transport/voice-join-error.ts'
import { watchAlone } from './alone-in-call.ts'
import type { AudioParts, CallAudio, HoldKey } from './audio-shapes.ts'
import { createCallStore, OUTSIDE, snapshotOf, type CallContext } from './call-state.ts'
import { createDirectCalls } from './direct-calls.ts'
import { toggleCamera, toggleShare } from './own-pictures.ts'
import { followOthers } from './follow-others.ts'
import { dismissListening, followSelf } from './follow-self.ts'
import { joinLog, type JoinLog } from './join-log.ts'
import { leaveRoom, stayInCall } from './lease.ts'
import { followModeration, isRemoved } from './moderation.ts'
import { applyToMeeting, chooseDevices, micConstraints, openMicrophone } from './prepare-microphone.ts'
import { showVoiceProblem, voiceProblem } from './voice-problem.ts'
import type { VoiceActions, VoiceController } from './voice-snapshot.ts'
import { createLatest } from '#src/lib/latest.ts'
import type { VoiceTarget } from './voice-target.ts'

const JOIN_TIMEOUT_MS = 20_000
/** The microphone follows deafening a moment later, without a sound of its own. */
const DEAFEN_SOUND_MS = 600
const DISCONNECTED = 'You were disconnected from voice'

export type ControllerParts = {
  readonly audio: AudioParts
  readonly client: VoiceClient
  readonly ownAccount: () => Promise<{ readonly id: string; readonly name: string }>
  readonly openMeeting: (options: MeetingOptions) => Promise<SfuMeeting>
}

/** Thrown inside a join that a newer one, or leaving, has taken the place of. */
const SUPERSEDED = new Error('Another call was joined')

/** The page's one place for calls: it joins, keeps and leaves them, one at a time. */
export function createVoiceController({ audio, client, ownAccount, openMeeting }: ControllerParts): VoiceController {
  const store = createCallStore()
  const gate = audio.createGate()
  let callAudio: CallAudio | undefined
  const beginJoin = createLatest()
  const beginWatch = createLatest()
  let cancelJoin: (() => Promise<void>) | undefined
  let unbind: Stop = () => {}
  let deafenedAt = -Infinity
  let isTalkHeld = false
  let preferences = getPreferences()

  const call: CallContext = { store, audio, leave }
  const moderation = followModeration({ store, client, join })
  const direct = createDirectCalls({ store, client, join, leave, openCall })

  async function join(target: VoiceTarget): Promise<boolean> {
    const { target: current, meeting } = store.get()
    if (target.channelId === current?.channelId) return meeting !== undefined
    // Asked before the microphone opens. Who says no stays outside.
    return onceAgreed(consequenceOf(voice.commands.join), () => changeCall(target)).catch(() => false)
  }

  async function changeCall(target: VoiceTarget): Promise<boolean> {
    const { pending } = store.get()
    const isLatest = beginJoin()
    const check = () => {
      if (!isLatest()) throw SUPERSEDED
    }
    if (pending && pending.dmId !== target.channelId) direct.cancelPending()
    const log = joinLog()
    const left = log.time('leave', leaveCurrent())
    store.set({ target, failed: null })
    moderation.follow(target.serverId)
    let undo = async () => {}
    // The others of a direct chat see at once that somebody is coming: their own second computer can't decline any more.
    const seat = target.dm ? randomId() : ''
    if (seat) void stayInCall(client, target, seat, {})
    try {
      const [user] = await Promise.all([log.time('user', ownAccount()), left])
      check()
      const next = await openMeeting(optionsFor(target, user, seat))
      check()
      undo = cancelJoin = once(() => abandon(next, target))
      await connect(next, log, check)
      cancelJoin = undefined
      enter(next, target)
      log.end('connected')
      return true
    } catch (error) {
      void undo()
      void leaveRoom(client, target, seat)
      log.end(isLatest() ? 'failed' : 'canceled')
      if (!isLatest()) return false
      cancelJoin = undefined
      const problem = voiceProblem("Couldn't join voice", error, 'microphone')
      store.set({ ...OUTSIDE, failed: { target, problem } })
      moderation.follow(undefined)
      return false
    }
  }

  /** `announced` is the session that stands in the room so far. */
  const optionsFor = (target: VoiceTarget, user: MeetingOptions['user'], announced: string): MeetingOptions => {
    const announce = async (sessionId: string, tracks: VoiceTracks) => {
      const before = announced
      announced = sessionId
      await stayInCall(client, target, sessionId, { name: user.name, tracks })
      // After a lost connection one would be listed twice until the old lease has run out.
      if (before && before !== sessionId) await leaveRoom(client, target, before)
    }
    return {
      room: target.dm
        ? { channelId: `dm:${target.channelId}`, dm: true }
        : { channelId: target.channelId, serverId: target.serverId },
      user,
      processing: micConstraints(preferences),
      listenOnly: true,
      seat: announced,
      watch: watchSfuTracks(client),
      announce: (sessionId, tracks) => void announce(sessionId, tracks),
    }
  }

  /** Everything between a new meeting and a joined one. */
  async function connect(meeting: SfuMeeting, log: JoinLog, check: () => void): Promise<void> {
    void meeting.prepare()
    const muted = log.time('moderation', moderation.isMuted())
    const setMicrophone = async (isServerMuted: boolean) => {
      const { serverMuted, selfMuted, deafened } = store.get()
      await meeting.setMic(!(isServerMuted || serverMuted || selfMuted || deafened))
    }
    await chooseDevices(meeting, preferences, log)
    check()
    const noiseSuppression = preferences.enhancedNoise ? audio.rnnoiseMiddleware : undefined
    await log.time('microphone gate', openMicrophone(meeting, gate, noiseSuppression))
    check()
    const isServerMuted = await muted
    await setMicrophone(isServerMuted)
    check()
    const tooLate = new VoiceJoinError("The call didn't connect. Check your connection, then rejoin.")
    await log.time('network join', inTime(meeting.join(), JOIN_TIMEOUT_MS, tooLate))
    check()
    await setMicrophone(isServerMuted)
    check()
    if (meeting.left) throw tooLate // lost again in this moment
  }

  function enter(meeting: SfuMeeting, target: VoiceTarget): void {
    moderation.skipMove()
    store.set({ meeting })
    callAudio = audio.createCallAudio(meeting)
    const stops = [
      watchAlone(meeting, call),
      followOthers(meeting, call, actions.watch),
      followSelf(meeting, {
        call,
        client,
        target,
        openCall,
        justDeafened: () => performance.now() - deafenedAt < DEAFEN_SOUND_MS,
      }),
      hear(meeting.self, 'roomLeft', onRoomLeft),
      store.subscribe(applyToSound),
    ]
    unbind = () => {
      unbind = () => {}
      for (const stop of stops) stop()
      callAudio?.close()
      callAudio = undefined
    }
    applyToSound()
    audio.playVoiceSound('join')
  }

  function applyToSound(): void {
    const { deafened, serverDeafened, watching } = store.get()
    const { userVolumes: volumes, userMutes: mutes } = preferences
    callAudio?.set({ deafened: deafened || serverDeafened, volumes, mutes, watching })
  }

  /** The call has ended by itself. */
  function onRoomLeft({ state, error }: SelfEvents['roomLeft']): void {
    const { target, meeting } = store.get()
    if (state === 'left' || !meeting) return
    beginJoin()
    if (target) void leaveRoom(client, target, meeting.self.peerId)
    goOutside()
    audio.playVoiceSound('leave')
    if (target) void tellEnd(target, state, error)
  }

  async function tellEnd(target: VoiceTarget, state: SelfEvents['roomLeft']['state'], error: unknown): Promise<void> {
    const isTakenOut = state === 'kicked' || (error instanceof VoiceJoinError && error.isRefusal)
    if ((isTakenOut || error) && (await isRemoved(client, target))) {
      const description = `You're no longer in ${target.serverName}`
      return void defaultToaster.error({ title: DISCONNECTED, description })
    }
    if (isTakenOut) return void defaultToaster.error(DISCONNECTED)
    const title = 'Lost connection to voice'
    const description = "The call couldn't get back by itself. Check your connection, then rejoin."
    const problem = error ? voiceProblem(title, error) : { title, description }
    if (!store.get().target) store.set({ failed: { target, problem } })
  }

  function goOutside(): void {
    unbind()
    direct.stopWaiting()
    store.set(OUTSIDE)
    moderation.follow(undefined)
  }

  /** What the page shows is cleared now; the answer waits for the network. */
  async function leaveCurrent(): Promise<void> {
    const { target, meeting } = store.get()
    const cancelled = cancelJoin?.()
    cancelJoin = undefined
    if (target) goOutside()
    await cancelled
    if (target && meeting) await abandon(meeting, target)
  }

  async function abandon(meeting: SfuMeeting, target: VoiceTarget): Promise<void> {
    const left = meeting.leave().catch(() => {}) // it is never used again
    await Promise.all([left, leaveRoom(client, target, meeting.self.peerId)])
  }

  async function leave(): Promise<void> {
    beginJoin()
    direct.cancelPending()
    if (store.get().target) audio.playVoiceSound('leave')
    await leaveCurrent()
  }

  async function toggleMute(): Promise<void> {
    const { meeting, serverMuted, selfMuted, deafened } = store.get()
    if (!meeting) {
      const isOff = selfMuted || deafened
      audio.playVoiceSound(isOff ? 'unmute' : 'mute')
      return store.set({ selfMuted: !isOff, deafened: false })
    }
    const { self } = meeting
    if (!self.audioEnabled && serverMuted) return
    if (!self.listening) return meeting.setMic(!self.audioEnabled)
    dismissListening()
    try {
      await self.turnOnMicrophone()
      store.set({ selfMuted: false })
    } catch (error) {
      showVoiceProblem("Couldn't turn on the microphone", error, { device: 'microphone' })
    }
  }

  function toggleDeafen(): void {
    const { meeting, deafened, serverMuted, selfMuted } = store.get()
    deafenedAt = performance.now()
    audio.playVoiceSound(deafened ? 'undeafen' : 'deafen')
    store.set({ deafened: !deafened })
    const isOn = deafened && !serverMuted && !selfMuted
    if (meeting && meeting.self.audioEnabled !== isOn) void meeting.setMic(isOn)
  }

  function hold(key: HoldKey, down: boolean): void {
    if (key === 'push-to-talk' && down !== isTalkHeld) {
      isTalkHeld = down
      audio.playVoiceSound(down ? 'ptt-on' : 'ptt-off')
    }
    gate.hold(key, down)
  }

  async function watch(target: VoiceTarget, userId: string): Promise<void> {
    const isLatest = beginWatch()
    const isThere = target.channelId === store.get().target?.channelId || (await join(target))
    if (isThere && isLatest()) store.set({ callViewOpen: false, watching: userId })
  }

  function stopWatching(): void {
    beginWatch()
    store.set({ watching: null, callViewOpen: false, pendingOpen: false })
  }

  function openCall(): void {
    beginWatch()
    store.set({ watching: null, callViewOpen: true })
  }

  function applyPreferences(): void {
    const before = preferences
    preferences = getPreferences()
    const { inputMode: mode, autoSensitivity: auto, sensitivity: threshold, pushToTalkDelay } = preferences
    gate.configure({ mode, auto, threshold, releaseDelay: pushToTalkDelay })
    applyToSound()
    const { meeting } = store.get()
    if (!meeting || before === preferences) return
    applyToMeeting(meeting, before, preferences, audio).catch((error: unknown) => {
      console.warn("[voice] couldn't apply the voice settings to the call", error)
    })
  }

  const level = (userId: string): number => {
    const self = store.get().meeting?.self
    if (userId !== self?.customParticipantId) return callAudio?.level(userId) ?? SILENCE
    return self.audioEnabled ? gate.sent : SILENCE
  }
  const actions: VoiceActions = {
    join,
    leave,
    toggleMute: () => void toggleMute(),
    toggleDeafen,
    toggleCamera: () => void toggleCamera(store),
    toggleShare: () => void toggleShare(store),
    hold,
    watch: (target, userId) => void watch(target, userId),
    stopWatching,
    openCall,
    dismissFailed: () => store.set({ failed: null }),
    call: direct.call,
    answer: direct.answer,
    awaitAnswer: direct.awaitAnswer,
  }
  const look = () => snapshotOf(store.get(), actions, { gate, level })
  let snapshot = look()

  return {
    getSnapshot: () => snapshot,
    subscribe(listener) {
      const notify = () => {
        snapshot = look()
        listener()
      }
      const stops = [store.subscribe(notify), subscribePreferences(applyPreferences)]
      window.addEventListener('online', notify)
      window.addEventListener('offline', notify)
      applyPreferences()
      return () => {
        for (const stop of stops) stop()
        window.removeEventListener('online', notify)
        window.removeEventListener('offline', notify)
        beginJoin()
        beginWatch()
        direct.cancelPending()
        void leaveCurrent()
        snapshot = look()
      }
    },
  }
}

function once(work: () => Promise<void>): () => Promise<void> {
  let run: Promise<void> | undefined
  return () => (run ??= work())
}
