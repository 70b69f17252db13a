import * as stylex from '@stylexjs/stylex'
import type { ComponentProps, ReactNode } from 'react'
import { mwWrapButtonText } from '../button/button-text.tsx'
import { type IconName, MwIcon } from '../icons/icon.tsx'
import { joinClassNames } from '../styles/class-names.ts'
import { styled } from '../styles/styled.tsx'
import { colorTokens, cornerTokens, dimensionTokens, iconSizeTokens, spaceTokens } from '../tokens/tokens.stylex.ts'
import { textEmphasis } from '../type/text-styles.ts'
import { typography } from '../type/typography.ts'

/** A bot asks whether it may do something. */
export const MwMessageApproval = styled('div', () => stylex.props(styles.approval), {
  role: 'group',
  'data-slot': 'message-approval',
})

export const MwMessageApprovalTitle = ({
  icon = 'tool',
  className,
  children,
  ...rest
}: ComponentProps<'p'> & { readonly icon?: IconName }) => (
  <p {...rest} className={joinClassNames(title, className)}>
    <span {...stylex.props(styles.titleIcon)}>
      <MwIcon name={icon} />
    </span>
    {mwWrapButtonText(children)}
  </p>
)

type NoteProps = ComponentProps<'p'> & {
  readonly icon?: ReactNode
  readonly strong?: boolean
  readonly tone?: 'destructive'
}

export function MwMessageApprovalNote({ icon, strong = false, tone, className, children, ...rest }: NoteProps) {
  const { className: own } = stylex.props(
    typography.metadata,
    styles.note,
    icon !== undefined && styles.hanging,
    strong && textEmphasis,
    tone === 'destructive' && styles.destructive,
  )
  return (
    <p {...rest} className={joinClassNames(own, className)}>
      {icon !== undefined && <span {...stylex.props(styles.noteIcon)}>{icon}</span>}
      <span>{children}</span>
    </p>
  )
}

/** What it would run. */
export const MwMessageApprovalCode = ({ className, ...rest }: ComponentProps<'code'>) => (
  <code {...rest} className={joinClassNames(code, className)} />
)

/** The icons hang in it, so that all texts begin at one line. */
const GUTTER = `calc(${iconSizeTokens.sizeWidthMedium} + ${spaceTokens.size2})`
const BACK_INTO_GUTTER = `calc((${iconSizeTokens.sizeWidthMedium} + ${spaceTokens.size2}) * -1)`

const styles = stylex.create({
  approval: {
    backgroundColor: colorTokens.backgroundPanel,
    borderRadius: cornerTokens.cornerLarge,
    display: 'flex',
    flexDirection: 'column',
    gap: spaceTokens.size2,
    maxWidth: '100%',
    padding: spaceTokens.size4,
    paddingInlineStart: `calc(${spaceTokens.size4} + ${GUTTER})`,
    width: dimensionTokens.widthApproval,
  },
  title: {
    alignItems: 'start',
    color: colorTokens.textDefault,
    display: 'flex',
    gap: spaceTokens.size2,
    margin: 0,
    marginInlineStart: BACK_INTO_GUTTER,
    overflowWrap: 'anywhere',
  },
  titleIcon: { alignItems: 'center', display: 'flex', flexShrink: 0, height: '1cap' },
  note: {
    alignItems: 'center',
    color: colorTokens.textMuted,
    display: 'flex',
    gap: spaceTokens.size2,
    margin: 0,
    overflowWrap: 'anywhere',
  },
  hanging: { marginInlineStart: BACK_INTO_GUTTER },
  destructive: { color: colorTokens.textDestructive },
  noteIcon: {
    alignItems: 'center',
    display: 'flex',
    flexShrink: 0,
    height: iconSizeTokens.sizeWidthMedium,
    justifyContent: 'center',
    width: iconSizeTokens.sizeWidthMedium,
  },
  code: {
    alignSelf: 'start',
    backgroundColor: colorTokens.backgroundNeutralTint,
    borderRadius: cornerTokens.cornerSmall,
    color: colorTokens.textDefault,
    maxWidth: '100%',
    paddingBlock: spaceTokens.size0_5,
    paddingInline: spaceTokens.size1_5,
    textAlign: 'start',
    wordBreak: 'break-all',
  },
})

const { className: title } = stylex.props(typography.label, styles.title)
const { className: code } = stylex.props(typography.code, styles.code)
