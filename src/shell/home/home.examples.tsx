import type { ReactNode } from 'react'
import { memberLook } from '#src/people/looks/member-look.ts'
import { FirstRunWelcome } from './first-run-welcome.tsx'
import { FriendsPane } from './friends-pane.tsx'

const nothing = () => {}
const friend = (name: string, extra = {}) => ({ id: name, member: memberLook({ id: name, name }, extra) })

export const friends = [
  friend('Mara Lindqvist', { online: true, custom: 'Out on the water' }),
  friend('Tom Okafor', { online: true, status: 'idle' }),
  friend('Jonas Weber'),
]
const pane = (children: ReactNode) => <div style={{ display: 'flex', height: 420, width: 640 }}>{children}</div>

export const examples = {
  friends: pane(<FriendsPane friends={friends} onMessage={nothing} />),
  'nobody to write to': pane(
    <FriendsPane friends={[]} onMessage={nothing} onMessageBot={nothing} onInvite={nothing} />,
  ),
  'the first visit': pane(<FirstRunWelcome name="Mara" onStart={nothing} onJoin={nothing} />),
  'an invite that doesn’t work': pane(
    <FirstRunWelcome name="" error="This invite was revoked." onStart={nothing} onJoin={nothing} />,
  ),
}
