import { expect, test } from 'vitest'
import { activityPlaceOf } from './activity-place.ts'
import { continueSource } from './continue-source.ts'

test.each([
  {
    from: { channelId: 'd1', name: 'Ana', dm: 'person' as const },
    gives: { name: 'my chat with Ana', projectName: 'Chat with Ana', link: 'quorvex://channels/dms/d1' },
  },
  {
    from: { channelId: 'd2', name: 'x'.repeat(150), dm: 'group' as const },
    gives: { name: `the group chat ${'x'.repeat(150)}`, projectName: 'x'.repeat(100) },
  },
  {
    from: { serverId: 's1', serverName: 'Shore', channelId: 'c1', name: 'general' },
    gives: { name: '#general', projectName: 'general', serverName: 'Shore', link: 'quorvex://channels/s1/c1' },
  },
])('a project is told of $gives.name', ({ from, gives }) => expect(continueSource(from)).toMatchObject(gives))

const channels = [
  { _id: 'open', name: 'general', type: 'text' as const },
  { _id: 'secret', name: 'surprise', type: 'text' as const, private: true },
  { _id: 'ideas', name: 'ideas', type: 'forum' as const },
  { _id: 'ship', name: 'Relaunch', type: 'text' as const, bot_project: true as const },
  { _id: 'talk', name: 'Lounge', type: 'voice' as const },
  { _id: 'whisper', name: 'Board', type: 'voice' as const, private: true },
]
const server = { _id: 's1', name: 'Shore', icon: 'icon.png', channels }
const here = { server: 'Shore', icon: 'icon.png' }
const call = (channelId: string, serverId = 's1') => ({ serverId, serverName: 'Shore', channelId })

type Where = {
  readonly away?: boolean
  readonly dm?: boolean
  readonly channel?: string
  readonly call?: Parameters<typeof activityPlaceOf>[0]['call']
}

test.each<[Where, ReturnType<typeof activityPlaceOf>]>([
  [{ channel: 'open' }, { ...here, kind: 'text', channel: 'general', serverId: 's1' }],
  [{ channel: 'secret' }, { ...here, kind: 'text' }],
  [{ channel: 'ideas' }, { ...here, kind: 'forum', channel: 'ideas', serverId: 's1' }],
  [{ channel: 'ship' }, { ...here, kind: 'project', channel: 'Relaunch', serverId: 's1' }],
  [{}, { ...here, kind: 'text' }],
  [
    { channel: 'open', call: call('talk') },
    { ...here, kind: 'voice', channel: 'Lounge', serverId: 's1' },
  ],
  [
    { channel: 'open', call: call('whisper') },
    { ...here, kind: 'voice' },
  ],
  [
    { channel: 'open', call: call('talk', 's2') },
    { kind: 'voice', server: 'Shore' },
  ],
  [{ channel: 'open', call: { channelId: 'd1', dm: true } }, { kind: 'dm' }],
  [{ away: true, dm: true }, { kind: 'dm' }],
  [{ away: true }, { kind: 'home' }],
])('of %j others see %j', ({ away, dm = false, channel, call: joined }, shown) => {
  const open = channel === undefined ? undefined : { _id: channel }
  expect(activityPlaceOf({ server: away ? undefined : server, channel: open, dm, call: joined })).toEqual(shown)
})
