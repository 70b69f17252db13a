import * as stylex from '@stylexjs/stylex'
import type { ComponentProps } from 'react'
import {
  AlertDialogBackdrop,
  AlertDialogContent,
  AlertDialogDescription,
  AlertDialogTitle,
} from '#kit/overlays/dialog/dialog-parts.tsx'
import { mergeClassName } from '../styles/class-names.ts'
import { styled } from '../styles/styled.tsx'
import { surfaceStyles } from '../styles/surface-styles.ts'
import { colorTokens, dimensionTokens, spaceTokens } from '../tokens/tokens.stylex.ts'
import { textTrim } from '../type/text-styles.ts'
import { typography } from '../type/typography.ts'
import { MwDialogFooter, MwDialogHeader } from './dialog-parts.tsx'

/** A question that must be answered before anything else. */
export const MwAlertDialogContent = ({ className, ...rest }: ComponentProps<typeof AlertDialogContent>) => (
  <>
    <AlertDialogBackdrop className={backdrop} />
    <AlertDialogContent {...rest} className={mergeClassName(content, className)} />
  </>
)

export const MwAlertDialogTitle = styled(AlertDialogTitle, () =>
  stylex.props(typography.title, styles.title, textTrim.trim),
)

export const MwAlertDialogDescription = styled(AlertDialogDescription, () =>
  stylex.props(typography.body, styles.description, textTrim.trim),
)

export const MwAlertDialogHeader = MwDialogHeader
export const MwAlertDialogFooter = MwDialogFooter

const BAR = 'var(--window-bar-h, 0px)'

const styles = stylex.create({
  content: {
    display: 'grid',
    gap: spaceTokens.size4,
    height: 'fit-content',
    inset: 0,
    insetBlockStart: BAR,
    margin: 'auto',
    maxHeight: `calc(100dvh - ${BAR} - ${spaceTokens.size8})`,
    overflowY: 'auto',
    overscrollBehavior: 'contain',
    padding: spaceTokens.size6,
    position: 'fixed',
    width: `min(${dimensionTokens.widthAlertDialog}, 100dvw - ${spaceTokens.size8})`,
  },
  title: { margin: 0 },
  description: { color: colorTokens.textMuted, margin: 0 },
})

const { className: backdrop } = stylex.props(surfaceStyles.backdrop)
const { className: content } = stylex.props(surfaceStyles.modal, styles.content)
