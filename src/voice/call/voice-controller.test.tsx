import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { defaultToaster } from '#kit/overlays/toast/toaster.ts'
import { tryAgain } from '#live/try-again.ts'
import { patchPreferences } from '#src/host/preferences/preferences.ts'
import { endSession } from '#src/lib/session-scope.ts'
import { fakeDevices, fakeSfuClient } from '../testing/fake-sfu-client.ts'
import { fakeVoice } from '../testing/fake-voice.ts'
import { fakeVoiceBackend } from '../testing/fake-voice-backend.ts'
import { createSfuMeeting } from '../transport/sfu-meeting.ts'
import type { VoiceSound } from './audio-shapes.ts'
import { createVoiceController } from './voice-controller.ts'
import { dmCallTarget, type VoiceTarget } from './voice-target.ts'

const channel = (id: string): VoiceTarget => ({
  channelId: id,
  channelName: id,
  serverId: 's-1',
  serverName: 'Tidepool',
})
const TOM = { id: 'tom', name: 'Tom' }
const pair = dmCallTarget('chat', 'Tom', true)

let stop = () => {}
beforeEach(() => {
  localStorage.clear()
  sessionStorage.clear()
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout', 'setInterval', 'clearInterval'] })
  for (const method of ['info', 'warn', 'error'] as const) vi.spyOn(console, method).mockReturnValue()
})
afterEach(async () => {
  stop()
  defaultToaster.dismiss()
  await pass(500) // it still leaves, and what was told is still written
  vi.useRealTimers()
  vi.restoreAllMocks()
})

const pass = (ms: number) => vi.advanceTimersByTimeAsync(ms)
const notices = () => defaultToaster.toasts().map(({ title }) => title)

function startVoice() {
  const devices = fakeDevices()
  const backend = fakeVoiceBackend('me')
  const sounds: VoiceSound[] = []
  const suppressNoise = vi.fn((context: AudioContext): AudioNode => context.createGain())
  /** While it is silent, no join comes to an end. */
  const network = { isSilent: false }
  const servers: ReturnType<typeof fakeSfuClient>[] = []
  const controller = createVoiceController({
    audio: {
      createGate: () => fakeVoice().gate,
      createCallAudio: () => ({ level: () => -100, output: () => -100, set() {}, close() {} }),
      playVoiceSound: sound => sounds.push(sound),
      rnnoiseMiddleware: suppressNoise,
    },
    client: backend.client,
    ownAccount: async () => ({ id: 'me', name: 'Mara' }),
    async openMeeting(options) {
      const server = fakeSfuClient()
      server.isSilent = network.isSilent
      servers.push(server)
      const fetch = async () => Response.json({ iceServers: [] })
      return createSfuMeeting({ ...options, fetch, openClient: given => server.open(given) })
    },
  })
  const targets: (string | undefined)[] = []
  stop = controller.subscribe(() => {
    const now = controller.getSnapshot().target?.channelId
    if (now !== targets.at(-1)) targets.push(now)
  })
  const voice = () => controller.getSnapshot()
  return {
    voice,
    devices,
    suppressNoise,
    backend,
    network,
    sounds,
    servers,
    targets,
    isOn: () => voice().meeting?.self.audioEnabled,
  }
}

test('a call takes the place of the one before, joined or not', async () => {
  const { voice, backend, network, servers, targets } = startVoice()
  expect(await voice().join(channel('a'))).toBe(true)
  network.isSilent = true
  const second = voice().join(channel('b'))
  expect(voice()).toMatchObject({ target: { channelId: 'b' }, connected: false })
  await expect.poll(() => servers.length).toBe(2)
  network.isSilent = false
  const third = voice().join(channel('c'))
  expect(await Promise.all([second, third])).toEqual([false, true])
  expect(voice()).toMatchObject({ target: { channelId: 'c' }, connected: true, failed: null })
  expect(targets).toEqual(['a', undefined, 'b', undefined, 'c'])
  await expect.poll(() => servers.map(({ close }) => close.mock.calls.length)).toEqual([1, 1, 0])
  expect(backend.client.leave).toHaveBeenCalled()

  expect(await voice().join(channel('c'))).toBe(true)
  expect(servers).toHaveLength(3)
})

test('noise suppression can be turned off during a call, which unmutes nobody', async () => {
  const { voice, devices, isOn } = startVoice()
  await voice().join(channel('a'))
  voice().toggleMute()
  patchPreferences({ noiseSuppression: false })
  await expect.poll(() => devices.opened.map(({ readyState }) => readyState)).toEqual(['ended', 'live'])
  expect(devices.open.mock.lastCall?.[0]?.audio).toMatchObject({ noiseSuppression: false })
  expect(isOn()).toBe(false)
})

test('a microphone is closed before it opens with other processing, and tried again if it doesn’t', async () => {
  const { voice, devices } = startVoice()
  await voice().join(channel('a'))
  const before: (string | undefined)[] = []
  devices.open.mockImplementationOnce(async () => {
    before.push(devices.opened[0]?.readyState)
    throw new Error('NotReadableError')
  })
  patchPreferences({ autoGainControl: false })
  await expect.poll(() => devices.opened.map(({ readyState }) => readyState)).toEqual(['ended', 'live'])
  expect(before).toEqual(['ended'])
})

test('whoever was offline is back on the list with the connection', async () => {
  const { voice, backend } = startVoice()
  await voice().join(channel('a'))
  backend.client.join.mockClear()
  tryAgain()
  expect(backend.client.join).toHaveBeenCalledOnce()
})

test('whoever leaves without a connection is off the list as soon as there is one', async () => {
  const { voice, backend } = startVoice()
  await voice().join(channel('a'))
  backend.client.leave.mockRejectedValueOnce(new TypeError('Failed to fetch'))
  await voice().leave()
  expect(backend.client.leave).toHaveBeenCalledOnce()
  tryAgain()
  await expect.poll(() => backend.client.leave.mock.calls.length).toBe(2)
  tryAgain()
  expect(backend.client.leave).toHaveBeenCalledTimes(2)
})

test('a join reaches the voice server while the microphone opens, and makes its sound’s way once', async () => {
  const { voice, devices, suppressNoise, servers, isOn } = startVoice()
  const microphone = Promise.withResolvers<MediaStream>()
  devices.open.mockReturnValueOnce(microphone.promise)
  const join = voice().join(channel('a'))
  await expect.poll(() => servers[0]?.pushes.length).toBe(1)
  microphone.resolve(new AudioContext().createMediaStreamDestination().stream)
  expect(await join).toBe(true)
  expect(isOn()).toBe(true)
  expect([devices.open, suppressNoise].map(({ mock }) => mock.calls.length)).toEqual([1, 1])
})

test('a call goes on without noise suppression that fails', async () => {
  const { voice, suppressNoise, isOn } = startVoice()
  suppressNoise.mockImplementation(() => {
    throw new Error('No worklet')
  })
  expect(await voice().join(channel('a'))).toBe(true)
  expect(isOn()).toBe(true)
})

test('what doesn’t connect in time says so, and can be dismissed', async () => {
  const { voice, network } = startVoice()
  network.isSilent = true
  const join = voice().join(channel('a'))
  await expect
    .poll(async () => {
      await pass(20_000)
      return voice().failed?.problem.title
    })
    .toBe("The call didn't connect. Check your connection, then rejoin.")
  expect(await join).toBe(false)
  expect(voice().target).toBeNull()
  voice().dismissFailed()
  expect(voice().failed).toBeNull()
})

test('deafening mutes without a word, and ends with unmuting', async () => {
  const { voice, sounds, isOn } = startVoice()
  await voice().join(channel('a'))
  sounds.length = 0
  voice().toggleDeafen()
  expect([isOn(), voice().selfMuted, voice().deafened]).toEqual([false, false, true])
  voice().toggleDeafen()
  expect([isOn(), voice().selfMuted, voice().deafened]).toEqual([true, false, false])
  expect(sounds).toEqual(['deafen', 'undeafen'])

  voice().toggleDeafen()
  voice().toggleMute()
  expect([isOn(), voice().deafened]).toEqual([true, false])
  voice().toggleMute()
  voice().toggleDeafen()
  voice().toggleDeafen()
  expect([isOn(), voice().selfMuted]).toEqual([false, true])
})

test('who mutes before the call begins it muted', async () => {
  const { voice, isOn } = startVoice()
  voice().toggleMute()
  await voice().join(channel('a'))
  expect([isOn(), voice().selfMuted]).toEqual([false, true])
})

test('who deafens and then unmutes themselves before the call hears and speaks in it', async () => {
  const { voice, isOn } = startVoice()
  voice().toggleDeafen()
  voice().toggleMute()
  await voice().join(channel('a'))
  expect([isOn(), voice().selfMuted, voice().deafened]).toEqual([true, false, false])
})

test('who muted themselves is muted, and told that they are out, when the page is loaded again', async () => {
  const before = startVoice()
  await before.voice().join(channel('a'))
  before.voice().toggleMute()
  const reloaded = reload()
  const { voice, isOn } = startVoice()
  expect(voice()).toMatchObject({ selfMuted: true, failed: { target: channel('a') } })
  await voice().join(channel('a'))
  expect([isOn(), voice().failed]).toEqual([false, null])
  endSession()
  expect(startVoice().voice().failed).toBeNull() // it was somebody else's call

  voice().toggleMute()
  reloaded.mockRestore()
  startVoice() // a new visit
  reload()
  expect(startVoice().voice()).toMatchObject({ selfMuted: false, failed: null })
})
const reload = () =>
  vi.spyOn(performance, 'getEntriesByType').mockReturnValue([{ type: 'reload' } as PerformanceNavigationTiming])

test('the server’s mute holds until it is lifted', async () => {
  const { voice, backend, isOn } = startVoice()
  await voice().join(channel('a'))
  backend.moderate({ serverMuted: true })
  await pass(2000)
  expect(isOn()).toBe(false)
  expect(notices()).toContain('The server owner muted you')
  voice().toggleMute()
  expect([isOn(), voice().selfMuted]).toEqual([false, false])
  backend.moderate({})
  await pass(2000)
  expect(isOn()).toBe(true)
})

test('a move is followed once, and one from before the call not at all', async () => {
  const { voice, backend } = startVoice()
  backend.moderate({ move: { roomId: 'old', at: 1 } })
  await voice().join(channel('a'))
  expect(backend.client.ackMove).toHaveBeenCalledWith({ scopeId: 'server:s-1', at: 1 })
  backend.moderate({ move: { roomId: 'b', roomName: 'Quiet', at: 2 } })
  await pass(2000)
  expect(voice().target).toMatchObject({ channelId: 'b', channelName: 'Quiet', serverId: 's-1' })
  await expect.poll(() => voice().connected).toBe(true)
  expect(notices()).toContain('The server owner moved you to Quiet')
})

test('the other one is rung at the press, and joins', async () => {
  const { voice, backend } = startVoice()
  const call = voice().call(pair, TOM, { selfId: 'me' })
  expect(backend.client.ring).toHaveBeenCalledOnce()
  expect(voice()).toMatchObject({ dialing: TOM, callOpen: true, connected: false })
  expect(await call).toBe(true)
  expect(voice()).toMatchObject({ calling: TOM, callOpen: true, dialing: null })
  backend.enter('tom', 'toms', 'dm:chat')
  await pass(2000)
  expect(voice()).toMatchObject({ calling: null, connected: true })
})

test('who comes and goes is told, whatever number of devices they have', async () => {
  const { voice, backend } = startVoice()
  const told: string[] = []
  const watch = new MutationObserver(() => {
    const said = document.querySelector('[data-ui-sdk-announcer=""]')?.textContent
    if (said) told.push(said)
  })
  watch.observe(document.body, { childList: true, subtree: true })
  await voice().join(channel('a'))
  for (const step of [
    () => backend.enter('tom', 'phone', 'a'),
    () => backend.enter('tom', 'laptop', 'a'),
    () => backend.exit('phone'),
    () => {
      backend.exit('laptop')
      backend.enter('tom', 'laptop, connected anew', 'a')
    },
    () => backend.exit('laptop, connected anew'),
  ]) {
    step()
    await pass(5000)
  }
  watch.disconnect()
  expect(told).toEqual(['tom joined the call', 'tom left the call'])
})

test('one’s own second computer is nobody else', async () => {
  const { voice, backend } = startVoice()
  const join = () => backend.enter('me', 'laptop', 'dm:chat')
  await voice().call(pair, TOM, { selfId: 'me' })
  join()
  await pass(2000)
  expect(voice().calling).toEqual(TOM)
  backend.exit('laptop')
  await pass(2000)
  expect(voice()).toMatchObject({ calling: TOM, leftBy: null })
  join()
  backend.enter('tom', 'toms', 'dm:chat')
  await pass(2000)
  expect(voice().calling).toBeNull()
  backend.exit('toms')
  await pass(2000)
  expect(voice().leftBy).toMatchObject({ id: 'tom' })
  await pass(5000)
  expect(voice().connected).toBe(false)

  await voice().join(channel('a'))
  backend.enter('me', 'phone', 'a')
  await pass(2000)
  vi.advanceTimersByTime(14 * 60_000)
  expect(notices()).toContain("You're alone here. You'll leave this voice channel in a minute.")
})

test('who is called hears it although the first ring was lost', async () => {
  const { voice, backend } = startVoice()
  backend.client.ring.mockRejectedValueOnce(new TypeError('Failed to fetch'))
  expect(await voice().call(pair, TOM, { selfId: 'me' })).toBe(true)
  expect(backend.client.ring).toHaveBeenCalledTimes(2)
})

test('a shared screen is offered until it is watched', async () => {
  const { voice, backend } = startVoice()
  await voice().join(channel('a'))
  backend.enter('tom', 'toms', 'a')
  await pass(2000)
  const joined = voice().meeting?.participants.joined
  const [tom] = joined?.toArray() ?? []
  if (!tom) throw new Error('Tom isn’t there')
  tom.screenShareEnabled = true
  joined?.emit('screenShareUpdate', tom)
  expect(notices()).toEqual(['tom is sharing their screen'])
  voice().watch(channel('a'), 'tom')
  await pass(0)
  expect(notices()).toEqual([])
})

test('a call between two ends soon after the other has left', async () => {
  const { voice, backend } = startVoice()
  backend.enter('tom', 'toms', 'dm:chat')
  await voice().answer(pair, TOM)
  await pass(2000)
  backend.exit('toms')
  await pass(2000)
  expect(voice()).toMatchObject({ leftBy: { id: 'tom' }, connected: true })
  await pass(5000)
  expect(voice()).toMatchObject({ leftBy: null, connected: false })
  expect(notices()).toEqual(['tom left the call'])
})

test('a declined ring ends the call, also while it is still being joined', async () => {
  const { voice, backend, network } = startVoice()
  network.isSilent = true
  const isThere = voice().call(pair, TOM, { selfId: 'me' })
  await pass(1500)
  backend.decline()
  await pass(1500)
  expect(await isThere).toBe(false)
  expect(notices()).toEqual(['Tom declined'])
  expect(voice()).toMatchObject({ target: null, dialing: null, callOpen: false })
})

test.each([
  ['nobody answers', 30_000, "Tom didn't answer", (voice: Voice) => voice.call(pair, TOM, { selfId: 'me' })],
  ['the caller is gone', 15_000, "Tom couldn't connect", (voice: Voice) => voice.answer(pair, TOM)],
])('a call ends when %s', async (_, ms, text, begin) => {
  const { voice } = startVoice()
  await begin(voice())
  vi.advanceTimersByTime(ms - 1)
  expect(voice().connected).toBe(true)
  vi.advanceTimersByTime(1)
  expect(notices()).toEqual([text])
  expect(voice().connected).toBe(false)
})
type Voice = ReturnType<ReturnType<typeof startVoice>['voice']>

test('whoever answers is in the room at once, and out of it when they don’t get there', async () => {
  const { voice, backend, network } = startVoice()
  network.isSilent = true
  const answer = voice().answer(pair, TOM)
  expect(backend.client.join).toHaveBeenCalledOnce()
  const { sessionId } = backend.client.join.mock.calls[0]?.[0] ?? {}
  await voice().leave()
  expect(await answer).toBe(false)
  expect(backend.client.leave).toHaveBeenCalledWith({ scopeId: 'dm:chat', sessionId })
})

test('a call without a connection takes its ring back', async () => {
  const { voice, backend } = startVoice()
  vi.spyOn(navigator.mediaDevices, 'getUserMedia').mockRejectedValue(new Error())
  const call = voice().call(pair, TOM, { selfId: 'me' })
  await voice().leave()
  expect(await call).toBe(false)
  await expect.poll(() => backend.client.decline.mock.calls.length).toBe(1)
})

test('one leaves after a quarter of an hour alone, unless one stays', async () => {
  const { voice } = startVoice()
  await voice().join(channel('a'))
  vi.advanceTimersByTime(14 * 60_000)
  expect(notices()).toEqual(["You're alone here. You'll leave this voice channel in a minute."])
  defaultToaster.toasts()[0]?.action?.onAction?.(new Event('click'), { source: 'pointer' } as never)
  vi.advanceTimersByTime(14 * 60_000)
  expect(voice().connected).toBe(true)
  vi.advanceTimersByTime(60_000)
  expect(voice().connected).toBe(false)
})
