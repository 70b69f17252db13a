import { expect, test, vi } from 'vitest'
import { watchSfuTracks } from './room-polls.ts'
import { VoiceRpcError } from './voice-client.ts'

test.each([
  [403, [[[]]]],
  [503, []],
])('an answer of %s to who is in the call', async (status, lists) => {
  const sfuTracks = vi.fn().mockRejectedValue(new VoiceRpcError(status, 'REFUSED', 'No'))
  const onList = vi.fn()
  const stop = watchSfuTracks({ sfuTracks })({ channelId: 'stand-up', serverId: 's-1' }, onList)
  await Promise.allSettled([sfuTracks.mock.results[0]?.value])
  await Promise.resolve()
  stop()
  expect(onList.mock.calls).toEqual(lists)
})
