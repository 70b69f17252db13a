import * as stylex from '@stylexjs/stylex'
import type { ReactNode } from 'react'
import type { z } from '#core/zod.ts'
import { IconButton } from '#design/button/icon-button.tsx'
import { entrances } from '#design/motion/entrances.ts'
import { focusStyles } from '#design/styles/focus-styles.ts'
import { rowMarker } from '#design/tokens/markers.stylex.ts'
import { colorTokens, cornerTokens, dimensionTokens, spaceTokens, strokeTokens } from '#design/tokens/tokens.stylex.ts'
import { Meta, Text } from '#design/type/text.tsx'
import { typography } from '#design/type/typography.ts'
import type { Embed } from '#modules/message/data.ts'
import { webLink } from '#src/lib/outside-link.ts'
import { EmbedImage, type EmbedLayout, EmbedLayoutContext } from './embed-image.tsx'

type LinkEmbedProps = {
  readonly embed: z.output<typeof Embed>
  /** It came while the place was open. */
  readonly arrived?: boolean
  /** Removes every preview of the message. */
  readonly onRemove?: () => void
}

/** What a page says about itself, below the message that links to it. */
export function LinkEmbed({ embed, arrived = false, onRemove }: LinkEmbedProps) {
  const { url, site, title, description, image, large } = embed
  const removeButton = onRemove && (
    <IconButton
      icon="close"
      iconSize="small"
      variant="secondary"
      size="icon-extra-small"
      aria-label="Remove all previews"
      onClick={onRemove}
      className={stylex.props(styles.remove).className}
    />
  )
  if (!title && !description) {
    if (!image) return null
    return (
      <Frame layout="image" arrived={arrived}>
        <EmbedImage src={image} href={url} alt={`Open image: ${url}`} />
        {removeButton}
      </Frame>
    )
  }
  return (
    <Frame layout={image && large ? 'large' : 'thumbnail'} arrived={arrived}>
      <div {...stylex.props(styles.text)}>
        {site && <Meta {...stylex.props(styles.site)}>{site}</Meta>}
        {title && <Title url={url}>{title}</Title>}
        {description && <Meta {...stylex.props(styles.description)}>{description}</Meta>}
      </div>
      {image && <EmbedImage src={image} />}
      {removeButton}
    </Frame>
  )
}

type FrameProps = { readonly layout: EmbedLayout; readonly arrived: boolean; readonly children: ReactNode }

const Frame = ({ layout, arrived, children }: FrameProps) => (
  <EmbedLayoutContext value={layout}>
    <div {...stylex.props(styles.frame, frames[layout], rowMarker, arrived && entrances.rise)}>{children}</div>
  </EmbedLayoutContext>
)

function Title({ url, children }: { readonly url: string; readonly children: string }) {
  const link = webLink(url)
  if (!link) return <Text variant="itemTitle">{children}</Text>
  return (
    <a
      href={link}
      target="_blank"
      rel="noreferrer"
      {...stylex.props(typography.itemTitle, focusStyles.ring, styles.title)}
    >
      {children}
    </a>
  )
}

const HOVERED = ':is(:hover, [data-preview~="hover"])'

const styles = stylex.create({
  frame: { marginBlockStart: spaceTokens.size1, maxWidth: '100%', position: 'relative' },
  text: { display: 'flex', flexDirection: 'column', flexGrow: 1, gap: spaceTokens.size0_5, minWidth: 0 },
  site: { overflow: 'hidden', textOverflow: 'ellipsis', whiteSpace: 'nowrap' },
  title: {
    borderRadius: cornerTokens.cornerSmall,
    color: colorTokens.textAccent,
    overflowWrap: 'anywhere',
    textDecoration: { default: 'none', [HOVERED]: 'underline from-font' },
  },
  description: {
    WebkitBoxOrient: 'vertical',
    WebkitLineClamp: 3,
    display: '-webkit-box',
    overflow: 'hidden',
  },
  /** On the corner, so that it covers neither text nor picture. */
  remove: {
    backgroundColor: colorTokens.backgroundRaised,
    insetBlockStart: `calc(${spaceTokens.size2} * -1)`,
    insetInlineEnd: `calc(${spaceTokens.size2} * -1)`,
    opacity: {
      default: 0,
      [stylex.when.ancestor(HOVERED, rowMarker)]: 1,
      ':focus-visible': 1,
      '@media (hover: none)': 1,
    },
    position: 'absolute',
  },
})

const card = {
  backgroundColor: colorTokens.backgroundPanel,
  borderColor: colorTokens.borderDefault,
  borderRadius: cornerTokens.cornerLarge,
  borderStyle: 'solid',
  borderWidth: strokeTokens.widthHairline,
  display: 'flex',
  gap: spaceTokens.size3,
  padding: spaceTokens.size3,
  width: dimensionTokens.widthContentNarrow,
}
const frames = stylex.create({
  thumbnail: card,
  large: { ...card, flexDirection: 'column' },
  image: { maxWidth: `min(100%, ${dimensionTokens.widthMediaMaximum})`, width: 'fit-content' },
})
