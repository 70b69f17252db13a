import * as stylex from '@stylexjs/stylex'
import type { ComponentProps } from 'react'
import { DialogBackdrop, DialogClose, DialogContent, DialogRoot } from '#kit/overlays/dialog/dialog-parts.tsx'
import { Button } from '../button/button.tsx'
import { MwIcon } from '../icons/icon.tsx'
import { mergeClassName } from '../styles/class-names.ts'
import { surfaceStyles } from '../styles/surface-styles.ts'
import { cornerTokens, dimensionTokens, iconSizeTokens, spaceTokens, strokeTokens } from '../tokens/tokens.stylex.ts'
import { typography } from '../type/typography.ts'
import { mwDialogRoom } from './dialog-room.ts'

type DialogContentProps = ComponentProps<typeof DialogContent> & {
  readonly size?: 'medium' | 'wide' | 'large' | 'full'
  /** The children touch each other and the edges of the dialog. */
  readonly flush?: boolean
  readonly showCloseButton?: boolean
}

/** The window of a dialog, and the shade over the page behind it. */
export function MwDialogContent(props: DialogContentProps) {
  const { size = 'medium', flush = false, showCloseButton = true, className, children, ...rest } = props
  const { inline } = rest
  const { className: own } = stylex.props(
    surfaceStyles.modal,
    styles.window,
    size === 'medium' || size === 'wide' ? widths[size] : [styles.panes, size === 'large' && styles.large],
    flush && styles.flush,
    inline && [styles.inline, (size === 'medium' || size === 'wide') && inlineWidths[size]],
  )
  const withClose = (content: typeof children) => (
    <>
      {content as React.ReactNode}
      {showCloseButton && <CornerClose />}
    </>
  )
  return (
    <>
      <DialogBackdrop className={backdrop} />
      <DialogContent {...rest} className={mergeClassName(own, className)}>
        {typeof children === 'function' ? state => withClose(children(state)) : withClose(children)}
      </DialogContent>
    </>
  )
}

type DialogProps = DialogContentProps & Pick<ComponentProps<typeof DialogRoot>, 'open' | 'onOpenChange'>

/** A dialog that opens and closes without a trigger of its own. */
export const Dialog = ({ open, onOpenChange, ...content }: DialogProps) => (
  <DialogRoot open={open} onOpenChange={onOpenChange}>
    <MwDialogContent {...content} />
  </DialogRoot>
)

type OpenDialogProps = DialogContentProps & { readonly onClose: () => unknown }

/** A dialog that is open for as long as it is there. */
export const OpenDialog = ({ onClose, ...content }: OpenDialogProps) => (
  <Dialog open onOpenChange={open => !open && onClose()} {...content} />
)

const CornerClose = () => (
  <span data-corner-close="" className={corner}>
    <DialogClose render={<Button variant="ghost" size="icon-small" aria-label="Close" />}>
      <MwIcon name="close" className={onPicture} />
    </DialogClose>
  </span>
)

const MARGIN = spaceTokens.size8
const BAR = 'var(--window-bar-h, 0px)'
const INSET = `var(--mw-dialog-inset, ${spaceTokens.size6})`
const WIDE = '@media (min-width: 48rem)'
const BUTTON = dimensionTokens.heightSmall

const styles = stylex.create({
  window: {
    '--mw-dialog-inset': spaceTokens.size6,
    display: 'flex',
    flexDirection: 'column',
    gap: spaceTokens.size4,
    height: 'fit-content',
    inset: 0,
    insetBlockStart: BAR,
    margin: 'auto',
    maxHeight: `calc(100dvh - ${BAR} - ${MARGIN})`,
    overflowY: 'auto',
    overscrollBehavior: 'contain',
    padding: INSET,
    position: 'fixed',
  },
  /** Panes side by side; one above the other where it is narrow. */
  panes: {
    '--mw-base-border': strokeTokens.widthHairline,
    '--mw-card-outer-radius': cornerTokens.cornerLarge,
    '--mw-dialog-inset': '0px',
    borderRadius: { default: 0, [WIDE]: cornerTokens.cornerLarge },
    borderWidth: { default: 0, [WIDE]: strokeTokens.widthHairline },
    flexDirection: { default: 'column', [WIDE]: 'row' },
    gap: 0,
    height: 'auto',
    inset: MARGIN,
    insetBlockStart: `calc(${BAR} + ${MARGIN})`,
    margin: 0,
    maxHeight: 'none',
    overflow: 'hidden',
  },
  large: {
    '--mw-card-outer-radius': cornerTokens.cornerWindow,
    borderRadius: { default: 0, [WIDE]: cornerTokens.cornerWindow },
    height: `min(${dimensionTokens.heightDialogLarge}, 100dvh - ${BAR} - ${MARGIN})`,
    inset: 0,
    insetBlockStart: BAR,
    margin: 'auto',
    width: `min(${dimensionTokens.widthDialogLarge}, 100dvw - ${MARGIN})`,
  },
  flush: { '--mw-dialog-inset': '0px', gap: 0 },
  inline: { '--window-bar-h': '0px', maxHeight: `calc(100% - ${MARGIN})`, position: 'absolute' },
  corner: {
    // Level with the capitals of the title, and its icon with the edge of what stands below.
    insetBlockStart: `max(${spaceTokens.size3}, ${INSET} + (1cap - ${BUTTON}) / 2)`,
    insetInlineEnd: `max(${spaceTokens.size3}, ${INSET} - (${BUTTON} - ${iconSizeTokens.sizeWidthMedium}) / 2)`,
    position: 'absolute',
  },
})

const widths = stylex.create({
  medium: { width: `min(${dimensionTokens.widthDialog}, 100dvw - ${MARGIN})` },
  wide: { width: `min(${dimensionTokens.widthDialogWide}, 100dvw - ${MARGIN})` },
})
const inlineWidths = stylex.create({
  medium: { width: `min(${dimensionTokens.widthDialog}, 100% - ${MARGIN})` },
  wide: { width: `min(${dimensionTokens.widthDialogWide}, 100% - ${MARGIN})` },
})

const { className: backdrop } = stylex.props(surfaceStyles.backdrop)
const { className: corner } = stylex.props(typography.title, styles.corner)
const { className: onPicture } = stylex.props(mwDialogRoom.onPicture)
