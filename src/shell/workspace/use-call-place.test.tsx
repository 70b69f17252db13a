import { expect, test, vi } from 'vitest'
import { render } from '#src/lib/testing/render.tsx'
import { fakeVoice } from '#src/voice/testing/fake-voice.ts'
import type { PlaceState } from '../place/place-state.ts'
import { useCallPlace } from './use-call-place.ts'

const server = (id: string, ...channels: string[]) =>
  ({ _id: id, channels: channels.map(_id => ({ _id })) }) as unknown as PlaceState['server']
const place = (cid: string, open: PlaceState['server']) => ({ sid: 's1', cid, server: open }) as PlaceState

test('a call ends with its channel, not when another server is open', () => {
  const leave = vi.fn()
  const voice = fakeVoice({ connected: true, leave, target: { serverId: 's1', channelId: 'v1', channelName: 'v' } })
  const Call = ({ at }: { readonly at: PlaceState }) => {
    useCallPlace(at, voice, false)
    return null
  }
  const { rerender } = render(<Call at={place('c1', server('s1', 'c1', 'v1'))} />)
  rerender(<Call at={place('c1', undefined)} />)
  rerender(<Call at={place('c2', server('s2', 'c2'))} />)
  expect(leave).not.toHaveBeenCalled()
  rerender(<Call at={place('c1', server('s1', 'c1'))} />)
  expect(leave).toHaveBeenCalledOnce()
})

test.each([
  ['another place', false, 'c2', 1],
  ['the same place', false, 'c1', 0],
  ['the chat of the call, which stands beside it', true, 'c2', 0],
])('watching a screen ends by going to %s: %s', (_, beside, cid, times) => {
  const stopWatching = vi.fn()
  const voice = fakeVoice({ stopWatching, target: { channelId: 'c2', channelName: 'c' } })
  const Call = ({ at }: { readonly at: string }) => {
    useCallPlace(place(at, undefined), voice, beside)
    return null
  }
  render(<Call at="c1" />).rerender(<Call at={cid} />)
  expect(stopWatching).toHaveBeenCalledTimes(times)
})
