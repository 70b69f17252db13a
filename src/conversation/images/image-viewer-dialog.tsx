import * as stylex from '@stylexjs/stylex'
import { type ComponentProps, type ContextType, type ReactNode, useContext } from 'react'
import { IconButton } from '#design/button/icon-button.tsx'
import { MwIcon } from '#design/icons/icon.tsx'
import { Skeleton } from '#design/indicators/skeleton.tsx'
import { mergeClassName } from '#design/styles/class-names.ts'
import { focusStyles } from '#design/styles/focus-styles.ts'
import { scrimStyles } from '#design/styles/scrim-styles.ts'
import { surfaceStyles } from '#design/styles/surface-styles.ts'
import { colorTokens, cornerTokens, dimensionTokens, spaceTokens } from '#design/tokens/tokens.stylex.ts'
import { visuallyHidden } from '#design/type/text-styles.ts'
import { Meta, Text } from '#design/type/text.tsx'
import { typography } from '#design/type/typography.ts'
import { DialogBackdrop, DialogClose, DialogContent, DialogTitle } from '#kit/overlays/dialog/dialog-parts.tsx'
import { useMediaQuery } from '#src/backend/page-state.ts'
import { dialogSize } from './dialog-size.ts'
import { GalleryContext, type GalleryImage } from './image-gallery.tsx'
import {
  ImageViewer,
  ImageViewerFrame,
  ImageViewerImage,
  ImageViewerNext,
  ImageViewerPrevious,
  ImageViewerWorld,
  ImageViewerZoomIn,
  ImageViewerZoomOut,
} from './image-viewer-parts.tsx'
import { useNaturalSize } from './use-natural-size.ts'

type DialogContentProps = ComponentProps<typeof DialogContent>
type ImageViewerDialogProps = Omit<DialogContentProps, 'children'> & {
  readonly loadingLabel?: string
  readonly errorLabel?: string
  /** What gets the focus: the picture unless a selector says otherwise. */
  readonly initialFocus?: string
  /** More controls for the header. */
  readonly children?: ReactNode | ((image: GalleryImage, index: number) => ReactNode)
}
type Gallery = NonNullable<ContextType<typeof GalleryContext>>

/** Shows a gallery's pictures large, one at a time. */
export function ImageViewerDialog(props: ImageViewerDialogProps) {
  const gallery = useContext(GalleryContext)
  const image = gallery?.images[gallery.index]
  return image && <PictureDialog {...props} gallery={gallery} image={image} />
}

type PictureDialogProps = ImageViewerDialogProps & { readonly gallery: Gallery; readonly image: GalleryImage }

function PictureDialog(props: PictureDialogProps) {
  const { gallery, image, loadingLabel = 'Loading image', errorLabel = "This image can't be shown.", ...others } = props
  const { initialFocus = '[data-slot="image-viewer-frame"]', children, className, style, ...rest } = others
  const { images, index, setIndex } = gallery
  const count = images.length
  const natural = useNaturalSize(images, image.src)
  const size = dialogSize(count > 1 ? undefined : natural, useMediaQuery('(width >= 48rem)'))
  const controls = typeof children === 'function' ? children(image, index) : children
  return (
    <>
      <DialogBackdrop className={backdrop} />
      <DialogContent
        {...rest}
        initialFocus={initialFocus}
        className={mergeClassName(dialog, className)}
        style={state => ({ ...size, ...(typeof style === 'function' ? style(state) : style) })}
      >
        <ImageViewer
          src={image.src}
          count={count}
          onStep={(delta, details) => setIndex((index + delta + count) % count, details)}
          {...stylex.props(styles.viewer)}
        >
          {({ zoom, loading, failed }) => (
            <>
              <div {...stylex.props(styles.header)}>
                <DialogTitle title={image.name ?? image.alt} className={title}>
                  {image.name ?? image.alt}
                </DialogTitle>
                {count > 1 && <Meta>{`${index + 1} of ${count}`}</Meta>}
                {controls}
                {!loading && !failed && <Zoom zoom={zoom} />}
                <DialogClose render={<IconButton icon="close" aria-label="Close" />} />
              </div>
              <div {...stylex.props(styles.stage)}>
                <ImageViewerFrame
                  aria-label={image.alt}
                  aria-roledescription="image viewer"
                  role="group"
                  className={frame}
                >
                  <ImageViewerWorld {...stylex.props(styles.world)}>
                    <ImageViewerImage
                      fetchPriority="high"
                      key={image.src}
                      src={image.src}
                      alt={image.alt}
                      {...stylex.props(styles.picture)}
                    />
                  </ImageViewerWorld>
                </ImageViewerFrame>
                {loading && <Skeleton variant="block" {...stylex.props(styles.cover)} />}
                {failed && <p className={failure}>{errorLabel}</p>}
                {count > 1 && <Steps />}
              </div>
              <span role="status" {...stylex.props(visuallyHidden)}>
                {loading && loadingLabel}
              </span>
            </>
          )}
        </ImageViewer>
      </DialogContent>
    </>
  )
}

const Zoom = ({ zoom }: { readonly zoom: number }) => (
  <div role="group" aria-label="Zoom" {...stylex.props(styles.zoom)}>
    <ImageViewerZoomOut render={<IconButton icon="minus" aria-label="Zoom out" />} />
    <Text variant="metadata" {...stylex.props(styles.percentage)}>{`${Math.round(zoom * 100)}%`}</Text>
    <ImageViewerZoomIn render={<IconButton icon="plus" aria-label="Zoom in" />} />
  </div>
)

const Steps = () => (
  <>
    <ImageViewerPrevious aria-label="Previous image" className={previous}>
      <MwIcon name="chevron" />
    </ImageViewerPrevious>
    <ImageViewerNext aria-label="Next image" className={next}>
      <MwIcon name="chevron" />
    </ImageViewerNext>
  </>
)

const WIDE = '@media (min-width: 48rem)'

const styles = stylex.create({
  dialog: {
    borderRadius: { default: 0, [WIDE]: cornerTokens.cornerLarge },
    display: 'flex',
    inset: 0,
    insetBlockStart: 'var(--window-bar-h, 0px)',
    margin: 'auto',
    maxHeight: 'none',
    maxWidth: 'none',
    overflow: 'hidden',
    paddingBlockEnd: spaceTokens.size4,
    paddingBlockStart: spaceTokens.size2,
    paddingInline: spaceTokens.size4,
    position: 'fixed',
  },
  viewer: { display: 'flex', flexDirection: 'column', flexGrow: 1, gap: spaceTokens.size2, minWidth: 0 },
  header: {
    alignItems: 'center',
    display: 'flex',
    flexShrink: 0,
    gap: spaceTokens.size2,
    height: dimensionTokens.heightMedium,
  },
  title: {
    flexGrow: 1,
    margin: 0,
    minWidth: 0,
    overflow: 'hidden',
    textOverflow: 'ellipsis',
    whiteSpace: 'nowrap',
  },
  zoom: { alignItems: 'center', display: 'flex' },
  percentage: { textAlign: 'center', width: '3.5em' },
  stage: { flexGrow: 1, minHeight: 0, position: 'relative' },
  frame: {
    borderRadius: cornerTokens.cornerMedium,
    cursor: { default: 'default', ':is([data-zoomed])': 'grab', ':is([data-zoomed]:active)': 'grabbing' },
    inset: 0,
    overflow: 'hidden',
    position: 'absolute',
    touchAction: 'none',
    userSelect: 'none',
  },
  world: {
    height: 'max-content',
    position: 'absolute',
    visibility: { default: 'visible', ':is([data-unloaded])': 'hidden' },
    width: 'max-content',
  },
  picture: { display: 'block', maxWidth: 'none' },
  cover: { height: '100%', inset: 0, position: 'absolute' },
  failure: {
    alignItems: 'center',
    color: colorTokens.textMuted,
    display: 'flex',
    inset: 0,
    justifyContent: 'center',
    margin: 0,
    pointerEvents: 'none',
    position: 'absolute',
  },
  step: {
    height: dimensionTokens.heightLarge,
    insetBlockStart: `calc(50% - ${dimensionTokens.heightLarge} / 2)`,
    position: 'absolute',
    width: dimensionTokens.heightLarge,
  },
  previous: { insetInlineStart: spaceTokens.size2, scale: { default: '-1 1', ':is(:dir(rtl))': '1 1' } },
  next: { insetInlineEnd: spaceTokens.size2, scale: { default: '1 1', ':is(:dir(rtl))': '-1 1' } },
})

const { className: backdrop } = stylex.props(surfaceStyles.backdrop)
const { className: dialog } = stylex.props(surfaceStyles.modal, styles.dialog)
const { className: title } = stylex.props(typography.itemTitle, styles.title)
const { className: frame } = stylex.props(focusStyles.ring, styles.frame)
const { className: failure } = stylex.props(typography.body, styles.failure)
const { className: previous } = stylex.props(focusStyles.ring, scrimStyles.disc, styles.step, styles.previous)
const { className: next } = stylex.props(focusStyles.ring, scrimStyles.disc, styles.step, styles.next)
