import * as stylex from '@stylexjs/stylex'
import type { ComponentProps, ReactNode } from 'react'
import { DialogDescription, DialogTitle } from '#kit/overlays/dialog/dialog-parts.tsx'
import { joinClassNames } from '../styles/class-names.ts'
import { hairlines } from '../styles/hairlines.ts'
import { styled } from '../styles/styled.tsx'
import { colorTokens, spaceTokens } from '../tokens/tokens.stylex.ts'
import { textTrim } from '../type/text-styles.ts'
import { typography } from '../type/typography.ts'
import { mwDialogRoom } from './dialog-room.ts'

export const MwDialogHeader = styled('div', () => stylex.props(styles.header))

export const MwDialogTitle = styled(DialogTitle, () =>
  stylex.props(typography.title, styles.title, mwDialogRoom.room, textTrim.trim),
)

export const MwDialogDescription = styled(DialogDescription, () =>
  stylex.props(typography.body, styles.description, textTrim.trim),
)

type HeadingProps = { readonly title: string; readonly children: ReactNode }

/** What a dialog is called, and what it is for. */
export const DialogHeading = ({ title, children }: HeadingProps) => (
  <MwDialogHeader>
    <MwDialogTitle>{title}</MwDialogTitle>
    <MwDialogDescription>{children}</MwDialogDescription>
  </MwDialogHeader>
)

/** A bar along the top of a dialog without an inset. */
export const MwDialogBar = styled('div', () => stylex.props(hairlines.below, styles.bar, mwDialogRoom.barRoom))

/** What scrolls between header and footer, from edge to edge of the dialog. */
export const MwDialogBody = styled('div', () => stylex.props(styles.body))

type FooterProps = ComponentProps<'div'> & { readonly justify?: 'end' | 'between' }

export function MwDialogFooter({ justify = 'end', className, ...rest }: FooterProps) {
  const { className: own } = stylex.props(styles.footer, justify === 'between' && styles.spread)
  return <div {...rest} className={joinClassNames(own, className)} />
}

const INSET = 'var(--mw-dialog-inset, 0px)'
/** Focus rings and shadows at the edge would be cut off by the scrolling. */
const OVERHANG = spaceTokens.size1
const IS_LAST = ':is(:last-child, :has(+ [data-corner-close]:last-child))'

const styles = stylex.create({
  header: { display: 'grid', gap: spaceTokens.size3 },
  // Its room for the button beside it stays where it is, whichever way the text runs.
  title: { margin: 0, overflowWrap: 'anywhere', unicodeBidi: 'plaintext' },
  description: { color: colorTokens.textMuted, margin: 0 },
  bar: {
    flexShrink: 0,
  },
  body: {
    alignContent: 'start',
    display: 'grid',
    flexBasis: 'auto',
    flexGrow: 1,
    flexShrink: 1,
    gap: spaceTokens.size4,
    marginBlockEnd: {
      default: `calc(${OVERHANG} * -1)`,
      [IS_LAST]: `calc(${INSET} * -1)`,
    },
    marginBlockStart: `calc(${OVERHANG} * -1)`,
    marginInline: `calc(${INSET} * -1)`,
    minHeight: 0,
    overflowY: 'auto',
    overscrollBehavior: 'contain',
    paddingBlockEnd: { default: OVERHANG, [IS_LAST]: INSET },
    paddingBlockStart: OVERHANG,
    paddingInline: INSET,
    position: 'relative', // hidden parts far down would make the whole dialog scroll as well
  },
  footer: {
    alignItems: 'center',
    display: 'flex',
    flexWrap: 'wrap',
    gap: spaceTokens.size2,
    justifyContent: 'end',
  },
  spread: { justifyContent: 'space-between' },
})
