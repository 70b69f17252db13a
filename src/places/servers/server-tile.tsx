import * as stylex from '@stylexjs/stylex'
import type { CSSProperties } from 'react'
import { Avatar, MwAvatarFallback, MwAvatarImage } from '#design/avatar/avatar.tsx'
import { identityInitials } from '#design/avatar/identity.ts'
import { afterSteps, entrances } from '#design/motion/entrances.ts'
import { cornerStyles } from '#design/styles/corner-styles.ts'
import { avatarSizeTokens } from '#design/tokens/tokens.stylex.ts'
import { tintOf } from '#src/people/looks/identity-hues.ts'

type ServerTileProps = {
  readonly server: { readonly id: string; readonly name: string; readonly icon?: string }
  readonly size?: 'large' | 'tile'
}

/** A server's picture, or its initials. */
export function ServerTile({ server: { id, name, icon }, size = 'large' }: ServerTileProps) {
  const own = stylex.props(cornerStyles.tile, styles.box, sizes[size], entrances.scaleIn, afterSteps(3))
  return (
    <span aria-hidden className={own.className} style={{ ...own.style, '--tint': tintOf(id) } as CSSProperties}>
      <Avatar size="fill" shape="tile" variant="graphic">
        {icon && <MwAvatarImage src={icon} alt="" />}
        <MwAvatarFallback>{identityInitials(name)}</MwAvatarFallback>
      </Avatar>
    </span>
  )
}

const styles = stylex.create({ box: { backgroundColor: 'var(--tint)', display: 'inline-flex', flexShrink: 0 } })

const sizes = stylex.create({
  large: { height: avatarSizeTokens.sizeDiameterLarge, width: avatarSizeTokens.sizeDiameterLarge },
  tile: { height: avatarSizeTokens.sizeDiameterDefault, width: avatarSizeTokens.sizeDiameterDefault },
})
