import * as stylex from '@stylexjs/stylex'
import type { CSSProperties } from 'react'
import { Avatar, MwAvatarFallback, MwAvatarImage } from '#design/avatar/avatar.tsx'
import { MarkIcon } from '#src/places/marks/mark-icon.tsx'
import type { ServerRow } from './server-rows.tsx'

type ServerIconProps = {
  readonly server: Pick<ServerRow, 'image' | 'mark' | 'initials' | 'tint'>
  readonly className?: string
}

/** A server's picture; its mark or its initials where there is none. */
export const ServerIcon = ({ server: { image, mark, initials, tint }, className }: ServerIconProps) => (
  <Avatar aria-hidden="true" shape="tile" size="small" className={className}>
    {image && <MwAvatarImage src={image} alt="" draggable={false} />}
    {mark?.icon ? (
      <MwAvatarFallback>
        <MarkIcon mark={mark} fallback="message" {...stylex.props(styles.mark)} />
      </MwAvatarFallback>
    ) : (
      <MwAvatarFallback {...stylex.props(styles.letters)} style={{ '--tint': tint } as CSSProperties}>
        {initials}
      </MwAvatarFallback>
    )}
  </Avatar>
)

const styles = stylex.create({
  mark: { height: '55%', width: '55%' },
  letters: {
    alignItems: 'center',
    backgroundColor: 'var(--tint)',
    borderRadius: 'inherit',
    cornerShape: 'inherit',
    display: 'flex',
    height: '100%',
    justifyContent: 'center',
    width: '100%',
  },
})
