import * as stylex from '@stylexjs/stylex'
import { type ComponentProps, useState } from 'react'
import { joinClassNames } from '../styles/class-names.ts'
import { covers } from './card-styles.ts'

type CoverProps = ComponentProps<'div'> & {
  readonly src?: string
  readonly alt?: string
  /** The colour that shows without a picture. */
  readonly tint?: string
  readonly variant?: 'default' | 'accent'
}

/** A picture across the top of a card; what is in it overlaps the picture's lower edge. */
export function MwCardCover(props: CoverProps) {
  const { src, alt = '', tint, variant = 'default', className, children, ...rest } = props
  const [failed, setFailed] = useState<string>()
  const hasChildren = children !== undefined && children !== null
  const { className: own } = stylex.props(covers.cover, hasChildren && covers.withChildren)
  return (
    <div data-slot="card-cover" {...rest} className={joinClassNames(own, className)}>
      <div
        {...stylex.props(covers.picture, variant === 'accent' && covers.accent)}
        // Only a colour: the short form would also load a picture.
        style={tint === undefined ? undefined : { backgroundColor: tint }}
      >
        {src !== undefined && src !== failed && (
          <img src={src} alt={alt} draggable={false} onError={() => setFailed(src)} {...stylex.props(covers.image)} />
        )}
      </div>
      {hasChildren && <div {...stylex.props(covers.children)}>{children}</div>}
    </div>
  )
}
