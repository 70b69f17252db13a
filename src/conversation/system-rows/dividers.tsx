import * as stylex from '@stylexjs/stylex'
import type { ComponentProps } from 'react'
import { MwMessageDayDivider } from '#design/message/notice.tsx'
import { joinClassNames } from '#design/styles/class-names.ts'
import { styled } from '#design/styles/styled.tsx'
import { colorTokens, spaceTokens, strokeTokens } from '#design/tokens/tokens.stylex.ts'
import { typography } from '#design/type/typography.ts'
import { useClock } from '#src/lib/time/clock.ts'
import { formatDayLabel } from '#src/lib/time/format-time.ts'

type DividerProps = ComponentProps<'div'> & {
  readonly variant?: 'plain' | 'separator' | 'unread' | 'border'
  readonly align?: 'center' | 'start'
}

/** Stands between the rows of a conversation. */
export function Divider({ variant = 'plain', align = 'center', className, ...rest }: DividerProps) {
  const { className: own } = stylex.props(
    typography.metadata,
    styles.divider,
    align === 'start' && styles.atStart,
    variant !== 'plain' && variants[variant],
  )
  return <div {...rest} data-variant={variant} className={joinClassNames(own, className)} />
}

export const DividerLabel = styled('span', () => stylex.props(styles.label))

/** What stands below hasn't been read yet. */
export const NewMessagesDivider = () => (
  <Divider role="separator" aria-label="New messages" variant="unread">
    <DividerLabel>New</DividerLabel>
  </Divider>
)

/** The day that begins below. */
export const DayDivider = ({ at }: { readonly at: number }) => (
  <MwMessageDayDivider>{useClock(() => formatDayLabel(at))}</MwMessageDayDivider>
)

const styles = stylex.create({
  divider: {
    alignItems: 'center',
    color: colorTokens.textMuted,
    display: 'flex',
    gap: spaceTokens.size2,
    justifyContent: 'center',
    minWidth: 0,
    paddingInline: spaceTokens.size4,
  },
  atStart: { justifyContent: 'start' },
  label: { minWidth: 0, overflowWrap: 'anywhere' },
})

const rule = { content: '""', flexBasis: 0, flexGrow: 1, height: strokeTokens.widthHairline } as const
const variants = stylex.create({
  separator: {
    '::after': { ...rule, backgroundColor: colorTokens.borderDefault },
    '::before': { ...rule, backgroundColor: colorTokens.borderDefault },
  },
  unread: {
    '::after': { ...rule, backgroundColor: colorTokens.backgroundAccentVivid },
    '::before': { ...rule, backgroundColor: colorTokens.backgroundAccentVivid },
    color: colorTokens.textAccent,
  },
  border: {
    borderBlockEndColor: colorTokens.borderDefault,
    borderBlockEndStyle: 'solid',
    borderBlockEndWidth: strokeTokens.widthHairline,
  },
})
