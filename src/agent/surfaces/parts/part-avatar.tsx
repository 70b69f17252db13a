import { Avatar, MwAvatarFallback } from '#design/avatar/avatar.tsx'
import { MwAvatarGlyph } from '#design/avatar/avatar-glyph.tsx'
import { oneOf, textOf } from '../bindings.ts'

const PRESENCES = { online: true, idle: 'idle', busy: 'busy' } as const

/** The picture of a person or a bot that an agent tells of; its name stands beside it. */
export function partAvatar({ name, kind, tone, presence, working }: Readonly<Record<string, unknown>>) {
  if (kind === 'bot') {
    return (
      <Avatar variant="graphic" size="medium" working={working === true} aria-hidden="true">
        <MwAvatarGlyph shape="orbit" />
      </Avatar>
    )
  }
  const known = oneOf(presence, ['online', 'idle', 'busy'])
  const [initial = ''] = textOf(name) ?? ''
  return (
    <Avatar
      size="medium"
      tone={oneOf(tone, ['amber', 'teal'])}
      present={known && PRESENCES[known]}
      aria-hidden={known ? undefined : 'true'}
    >
      <MwAvatarFallback>{initial.toLocaleUpperCase()}</MwAvatarFallback>
    </Avatar>
  )
}
