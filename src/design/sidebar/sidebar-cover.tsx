import * as stylex from '@stylexjs/stylex'
import { type ComponentProps, useState } from 'react'
import { joinClassNames } from '../styles/class-names.ts'
import { colorTokens } from '../tokens/tokens.stylex.ts'

/** A picture behind a sidebar's header, which is a plain one while there is none or it can't be loaded. */
export function MwSidebarCover({ src, alt = '', onError, className, ...rest }: ComponentProps<'img'>) {
  const [failed, setFailed] = useState<string>()
  if (!src || src === failed) return null
  return (
    <>
      <img
        {...rest}
        src={src}
        alt={alt}
        data-slot="sidebar-cover"
        draggable={false}
        onError={event => {
          setFailed(src)
          onError?.(event)
        }}
        className={joinClassNames(cover, className)}
      />
      <div aria-hidden="true" {...stylex.props(styles.scrim)} />
    </>
  )
}

const styles = stylex.create({
  cover: { height: '100%', inset: 0, objectFit: 'cover', position: 'absolute', width: '100%', zIndex: -1 },
  // Keeps the header's text readable on any picture.
  scrim: {
    backgroundImage: `linear-gradient(to bottom, ${colorTokens.backgroundScrim}, transparent)`,
    height: '50%',
    insetBlockStart: 0,
    insetInline: 0,
    position: 'absolute',
    zIndex: -1,
  },
})

const { className: cover } = stylex.props(styles.cover)
