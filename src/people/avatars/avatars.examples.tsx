import { MwRow, MwStack } from '#design/layout/stacks.tsx'
import { memberLook } from '../looks/member-look.ts'
import { workerAuthor } from '../looks/worker-author.tsx'
import type { AvatarMember } from './avatar-member.ts'
import { BotAvatar } from './bot-avatar.tsx'
import { MemberAvatar } from './member-avatar.tsx'
import { MemberIdentity, MemberSectionHeading } from './member-identity.tsx'

const PICTURE = `data:image/svg+xml,${encodeURIComponent(
  '<svg xmlns="http://www.w3.org/2000/svg" width="80" height="80"><rect width="80" height="80" fill="steelblue"/><circle cx="40" cy="34" r="18" fill="moccasin"/></svg>',
)}`

const mara = memberLook({ id: 'mara', name: 'mara', display: 'Mara Lindqvist', status: 'dnd' }, { online: true })
const tomas = memberLook({ id: 'tomas', name: 'Tomás Okafor', avatar: PICTURE }, { online: true, status: 'idle' })
const scout: AvatarMember = { name: 'Scout', bot: true, seed: 'comet' }
const members = [mara, tomas, scout, workerAuthor({ name: 'Claude Sonnet 5.5', maker: 'anthropic' }, 'thread')]
const workers = [workerAuthor(undefined, 'coordinator'), workerAuthor(undefined, 'thread')]
const sizes = ['extraSmall', 'small', 'medium', 'default', 'large', 'call'] as const

export const examples = {
  sizes: (
    <MwStack gap={3}>
      {[...members, ...workers].map(member => (
        <MwRow key={member.name}>
          {sizes.map(size => (
            <MemberAvatar key={size} member={member} size={size} />
          ))}
        </MwRow>
      ))}
    </MwStack>
  ),
  'faces of bots': (
    <MwRow>
      {Array.from({ length: 40 }, (_, index) => (
        <BotAvatar key={index} seed={`bot-${index}`} />
      ))}
    </MwRow>
  ),
  moods: (
    <MwRow>
      {['idle', 'done', 'asleep', 'thinking', 'replying', 'asking', 'error'].map(mood => (
        <BotAvatar key={mood} seed="welcome" mood={mood} />
      ))}
    </MwRow>
  ),
  identities: (
    <div style={{ width: 240 }}>
      <MemberSectionHeading label="Members" count={4} />
      <MwStack gap={2}>
        <MemberIdentity member={mara} note="On the water until the evening, back for the release" />
        <MemberIdentity member={tomas} muted note="Away" />
        <MemberIdentity member={{ ...scout, name: 'Scout-of-the-northern-shore' }} live note="Looks around" />
        <MemberIdentity member={scout} />
      </MwStack>
    </div>
  ),
}
