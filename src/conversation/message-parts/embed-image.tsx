import * as stylex from '@stylexjs/stylex'
import { type ComponentProps, createContext, useContext, useState } from 'react'
import { joinClassNames } from '#design/styles/class-names.ts'
import { focusStyles } from '#design/styles/focus-styles.ts'
import { colorTokens, cornerTokens, dimensionTokens, motionTokens } from '#design/tokens/tokens.stylex.ts'
import { webLink } from '#src/lib/outside-link.ts'

/** "thumbnail": small, beside the text. "large": wide, below it. "image": there is no text. */
export type EmbedLayout = 'thumbnail' | 'large' | 'image'

export const EmbedLayoutContext = createContext<EmbedLayout>('thumbnail')

type EmbedImageProps = ComponentProps<'img'> & {
  /** Where it leads. */
  readonly href?: string
}

/** A picture in a link's preview. */
export function EmbedImage({ href, alt = '', onLoad, className, ...rest }: EmbedImageProps) {
  const layout = useContext(EmbedLayoutContext)
  const [isLoaded, setLoaded] = useState(false)
  const { className: own } = stylex.props(styles.image, layouts[layout], !isLoaded && styles.loading)
  const image = (
    <img
      loading="lazy"
      fetchPriority="high"
      {...rest}
      alt={alt}
      // A picture from the browser's memory may be there before anybody listens.
      ref={element => {
        if (element?.complete && element.naturalWidth > 0) setLoaded(true)
      }}
      onLoad={event => {
        setLoaded(true)
        onLoad?.(event)
      }}
      className={joinClassNames(own, className)}
    />
  )
  const link = webLink(href)
  if (!link) return <span {...stylex.props(styles.frame)}>{image}</span>
  return (
    <a href={link} target="_blank" rel="noreferrer" {...stylex.props(styles.frame, focusStyles.ring)}>
      {image}
    </a>
  )
}

const styles = stylex.create({
  frame: { borderRadius: cornerTokens.cornerMedium, display: 'block', flexShrink: 0, maxWidth: '100%' },
  image: {
    borderRadius: cornerTokens.cornerMedium,
    display: 'block',
    maxWidth: '100%',
    transitionDuration: motionTokens.durationStandard,
    transitionProperty: 'opacity',
  },
  loading: { backgroundColor: colorTokens.backgroundNeutralTint, opacity: 0.5 },
})

const layouts = stylex.create({
  thumbnail: {
    height: dimensionTokens.heightAttachmentPreview,
    objectFit: 'cover',
    width: dimensionTokens.heightAttachmentPreview,
  },
  // What pages offer for their previews has about this shape.
  large: { aspectRatio: '1.91', objectFit: 'cover', width: '100%' },
  image: {
    maxHeight: dimensionTokens.heightMediaMaximum,
    minHeight: dimensionTokens.heightLarge,
    minWidth: dimensionTokens.heightLarge,
    objectFit: 'contain',
  },
})
