import { MwIcon } from '../icons/icon.tsx'
import { MwRow } from '../layout/stacks.tsx'
import { Avatar, MwAvatarFallback, MwAvatarGroup, MwAvatarGroupCount, MwAvatarImage } from './avatar.tsx'
import { MwAvatarGlyph } from './avatar-glyph.tsx'
import { identityInitials, identityTint, identityTints } from './identity.ts'

const PICTURE = `data:image/svg+xml,${encodeURIComponent(
  '<svg xmlns="http://www.w3.org/2000/svg" width="80" height="60"><rect width="80" height="60" fill="steelblue"/><circle cx="40" cy="30" r="18" fill="moccasin"/></svg>',
)}`
const PEOPLE = ['Mara Lindqvist', 'Tomás Okafor', 'ops_bot']

const sizes = ['extraSmall', 'small', 'medium', 'default', 'large'] as const
const shapes = ['orbit', 'rings', 'sun', 'moon', 'cluster', 'bloom'] as const

export const examples = {
  'sizes, with presence': (
    <MwRow>
      {sizes.map(size => (
        <Avatar key={size} size={size} present>
          <MwAvatarFallback>ML</MwAvatarFallback>
        </Avatar>
      ))}
    </MwRow>
  ),
  pictures: (
    <MwRow>
      {sizes.map(size => (
        <Avatar key={size} size={size} present="idle">
          <MwAvatarImage src={PICTURE} alt="Mara Lindqvist" />
          <MwAvatarFallback>ML</MwAvatarFallback>
        </Avatar>
      ))}
      <Avatar size="large" shape="tile">
        <MwAvatarImage src={PICTURE} alt="Harborlight" />
      </Avatar>
      <Avatar shape="tile" variant="graphic">
        <MwIcon name="image" />
      </Avatar>
      <span data-muted-dm="">
        <Avatar present="busy">
          <MwAvatarImage src={PICTURE} alt="A muted chat" />
        </Avatar>
      </span>
    </MwRow>
  ),
  tints: (
    <MwRow>
      {identityTints.map(tone => (
        <Avatar key={tone} tone={tone}>
          <MwAvatarFallback>{tone.slice(0, 2)}</MwAvatarFallback>
        </Avatar>
      ))}
    </MwRow>
  ),
  'as large as its box': (
    <div style={{ height: 120, width: 120 }}>
      <Avatar size="fill">
        <MwAvatarFallback>ML</MwAvatarFallback>
      </Avatar>
    </div>
  ),
  'drawn, at rest and at work': (
    <MwRow>
      {shapes.map(shape => (
        <Avatar key={shape}>
          <MwAvatarGlyph shape={shape} />
        </Avatar>
      ))}
      {shapes.map(shape => (
        <Avatar key={shape} working>
          <MwAvatarGlyph shape={shape} />
        </Avatar>
      ))}
    </MwRow>
  ),
  group: (
    <MwAvatarGroup aria-label="People in this project">
      {PEOPLE.map(name => (
        <Avatar key={name} tone={identityTint(name)}>
          <MwAvatarFallback>{identityInitials(name)}</MwAvatarFallback>
        </Avatar>
      ))}
      <MwAvatarGroupCount>+4</MwAvatarGroupCount>
    </MwAvatarGroup>
  ),
}
