import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import type { VoiceTracks } from '#modules/voice/data.ts'
import { fakeDevices, fakeSfuClient } from '../testing/fake-sfu-client.ts'
import type { SfuListEntry } from './room-polls.ts'
import { createSfuMeeting } from './sfu-meeting.ts'

beforeEach(() => {
  vi.spyOn(console, 'info').mockReturnValue()
})
afterEach(() => {
  vi.useRealTimers()
  vi.restoreAllMocks()
})

const personOf = (session: string) => (session.startsWith('session-') ? 'me' : session)

function meetingWith(ice = Response.json({ iceServers: [] })) {
  const server = fakeSfuClient()
  const devices = fakeDevices()
  const announced: [string, VoiceTracks][] = []
  let onList: (list: readonly SfuListEntry[]) => void = () => {}
  const meeting = createSfuMeeting({
    room: { channelId: 'c-1', serverId: 's-1' },
    user: { id: 'me', name: 'Mara' },
    processing: {},
    listenOnly: true,
    fetch: async () => ice,
    openClient: given => server.open(given),
    announce: (...what) => announced.push(what),
    watch(_, listener) {
      onList = listener
      return () => {}
    },
  })
  const left = vi.fn()
  meeting.self.on('roomLeft', left)
  const list = (...entries: [session: string, tracks?: VoiceTracks][]) =>
    onList(entries.map(([session, tracks = {}]) => ({ session, userId: personOf(session), name: session, tracks })))
  return { meeting, server, devices, announced, left, list }
}

test('without a microphone one listens, until it can be opened', async () => {
  const { meeting, devices, server, announced } = meetingWith()
  devices.open.mockRejectedValueOnce(new DOMException('None', 'NotFoundError'))
  await meeting.join()
  expect(meeting.sending()).toEqual({ listening: true })
  await meeting.setMic(true)
  expect(meeting.self.audioEnabled).toBe(false)
  const silence = server.pushes[0]?.track

  await meeting.unlisten()
  expect(server.pushes[0]?.track).not.toBe(silence)
  expect(announced.at(-1)).toEqual(['session-1', { mic: 'track-1' }])
  await meeting.leave()
})

test('another microphone takes the place of one that is pulled out', async () => {
  const { meeting, devices, server } = meetingWith()
  await meeting.setMic(true)
  await meeting.join()
  const first = server.pushes[0]?.track
  devices.opened[0]?.dispatchEvent(new Event('ended'))
  await expect.poll(() => server.pushes[0]?.track).not.toBe(first)
  expect(meeting.sending()).toEqual({ mic: 'track-1' })

  devices.open.mockRejectedValueOnce(new DOMException('None', 'NotFoundError'))
  devices.opened[1]?.dispatchEvent(new Event('ended'))
  await expect.poll(() => meeting.sending()).toEqual({ listening: true })
  await meeting.leave()
})

test('muting pauses the microphone, and a new session is told to the others', async () => {
  const { meeting, server, announced, list } = meetingWith()
  await meeting.setMic(true)
  await meeting.join()
  const [mic] = server.pushes
  await meeting.setMic(false)
  expect(mic?.isActive).toBe(false)
  expect(announced.at(-1)).toEqual(['session-1', {}])
  mic?.sentAs('session-2')
  expect(announced.at(-1)).toEqual(['session-2', {}])
  list(['session-1'], ['session-2'], ['tom'])
  expect(meeting.participants.joined.toArray().map(({ id }) => id)).toEqual(['tom'])
  await meeting.leave()
})

test('a camera that comes back needs no new pull', async () => {
  const { meeting, server, devices } = meetingWith()
  await meeting.join()
  await meeting.setCamera(true)
  const before = meeting.sending()
  await meeting.setCamera(false)
  expect(meeting.sending()).toEqual({})
  await meeting.setCamera(true)
  expect(meeting.sending()).toEqual(before)
  expect(server.pushes).toHaveLength(2)
  await meeting.leave()
  expect(devices.opened.map(({ readyState }) => readyState)).toEqual(['ended', 'ended', 'ended'])
})

test('a camera that is unplugged is off for everybody', async () => {
  const { meeting, devices } = meetingWith()
  await meeting.join()
  await meeting.setCamera(true)
  devices.opened.at(-1)?.dispatchEvent(new Event('ended'))
  await expect.poll(() => meeting.sending()).toEqual({})
  expect(meeting.self.videoEnabled).toBe(false)
  await meeting.leave()
})

test('a device that opens after one has left is closed again', async () => {
  const { meeting, devices } = meetingWith()
  await meeting.join()
  const camera = document.createElement('canvas').captureStream()
  const opening = Promise.withResolvers<MediaStream>()
  devices.open.mockReturnValueOnce(opening.promise)
  const switching = meeting.setCamera(true)
  await expect.poll(() => devices.open.mock.calls.length).toBe(2)
  await meeting.leave()
  opening.resolve(camera)
  await switching
  expect(camera.getTracks().map(({ readyState }) => readyState)).toEqual(['ended'])
})

test('whoever is off the list for long was taken out', async () => {
  const { meeting, left, list } = meetingWith()
  await meeting.join()
  vi.useFakeTimers()
  list() // not on it yet
  vi.advanceTimersByTime(5000)
  list(['session-1'])
  list()
  vi.advanceTimersByTime(3000)
  list(['session-1'])
  vi.advanceTimersByTime(5000)
  expect(meeting.left).toBe(false)
  list()
  vi.advanceTimersByTime(4000)
  expect(meeting.left).toBe(true)
  vi.useRealTimers()
  await expect.poll(() => left.mock.calls).toEqual([[{ state: 'kicked' }]])
})

test('a lost connection may come back for half a minute', async () => {
  const { meeting, server, left } = meetingWith()
  const states: string[] = []
  meeting.meta.on('socketConnectionUpdate', ({ state }) => states.push(state))
  await meeting.join()
  vi.useFakeTimers()
  server.say('disconnected')
  vi.advanceTimersByTime(29_000)
  server.say('connected')
  vi.advanceTimersByTime(29_000)
  expect(states).toEqual(['reconnecting', 'connected'])
  server.say('failed')
  vi.advanceTimersByTime(30_000)
  vi.useRealTimers()
  await expect.poll(() => left.mock.calls).toEqual([[{ state: 'failed' }]])
})

test('others are heard again at once when they unmute, and seen while they list a picture', async () => {
  const { meeting, server, list } = meetingWith()
  await meeting.join()
  list(['session-1'], ['tom', { mic: 'm', camera: 'c' }])
  const [tom] = meeting.participants.joined.toArray()
  expect(tom).toMatchObject({ audioEnabled: true, videoEnabled: false })
  const [picture] = document.createElement('canvas').captureStream().getVideoTracks()
  if (picture) server.pulls.find(({ name }) => name === 'c')?.give(picture)
  expect(tom).toMatchObject({ videoEnabled: true, videoTrack: picture })

  list(['session-1'], ['tom', {}])
  expect(tom).toMatchObject({ audioEnabled: false, videoEnabled: false })
  list(['session-1'], ['tom', { mic: 'm', camera: 'c' }])
  expect(tom).toMatchObject({ audioEnabled: true, videoEnabled: true })
  expect(server.pulls.map(({ name }) => name)).toEqual(['m', 'c'])
  await meeting.leave()
})

test('a refusal of the voice server ends the join in its words', async () => {
  const { meeting, left } = meetingWith(Response.json(null, { status: 503 }))
  const error = expect.objectContaining({ message: "Voice isn't set up on this server yet." })
  await expect(meeting.join()).rejects.toEqual(error)
  expect(left).toHaveBeenCalledExactlyOnceWith({ state: 'failed', error })
})

test('leaving ends a join that still waits', async () => {
  const { meeting, devices } = meetingWith()
  const microphone = Promise.withResolvers<MediaStream>()
  devices.open.mockReturnValueOnce(microphone.promise)
  const join = meeting.join()
  await expect.poll(() => devices.open.mock.calls.length).toBe(1)
  void meeting.leave()
  const stream = document.createElement('canvas').captureStream()
  microphone.resolve(stream)
  await join
  expect(stream.getTracks()[0]?.readyState).toBe('ended')
  expect(meeting.joined).toBe(false)
})
