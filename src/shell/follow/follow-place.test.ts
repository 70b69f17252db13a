import { expect, test } from 'vitest'
import { followedPath, placeOfFollowUrl } from './follow-place.ts'

const isPrivate = { kind: 'private' }

test.each([
  ['/channels/dms/d1', { kind: 'dm', dmId: 'd1' }],
  ['/web/channels/s%201/c1?thread=t', { kind: 'channel', serverId: 's 1', channelId: 'c1' }],
  ['/channels/s1/cards', { kind: 'server', serverId: 's1' }],
  ['/channels/s1/', { kind: 'server', serverId: 's1' }],
  ['/channels/s1/c1?settings=server-roles', { kind: 'channel', serverId: 's1', channelId: 'c1' }],
  ['/channels/s1/c1?settings=profile', isPrivate],
  ['/channels/s1/c1?settings=', isPrivate],
  ['/channels/dms', isPrivate],
  ['/channels/s1/%E0%A4%A', isPrivate],
  ['/invite/abc', isPrivate],
  ['//', isPrivate],
])('%s is %j', (address, place) => expect(placeOfFollowUrl(address)).toEqual(place))

test.each([
  ['/web', '/'],
  ['/web/channels/s1?ff=health&thread=t', '/channels/s1?thread=t'],
  ['/webs?ff=health', '/webs'],
])('followers of %s go to %s', (address, path) => expect(followedPath(address)).toBe(path))
