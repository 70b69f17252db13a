import * as stylex from '@stylexjs/stylex'
import { Avatar, MwAvatarFallback, MwAvatarImage } from '#design/avatar/avatar.tsx'
import { identityInitials, identityTint } from '#design/avatar/identity.ts'
import { afterSteps, entrances } from '#design/motion/entrances.ts'

type ServerTileProps = {
  readonly server: { readonly id: string; readonly name: string; readonly icon?: string }
  readonly size?: 'large' | 'tile'
}

/** The picture of a server, or its initials. Its name stands beside it. */
export const ServerTile = ({ server: { id, name, icon }, size = 'large' }: ServerTileProps) => (
  <Avatar
    aria-hidden="true"
    shape="tile"
    size={size === 'tile' ? 'medium' : 'large'}
    tone={identityTint(id)}
    {...stylex.props(entrances.scaleIn, afterSteps(3))}
  >
    {icon && <MwAvatarImage src={icon} alt="" />}
    <MwAvatarFallback>{identityInitials(name)}</MwAvatarFallback>
  </Avatar>
)
