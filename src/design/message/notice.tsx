import * as stylex from '@stylexjs/stylex'
import type { ComponentProps, ReactNode } from 'react'
import { LineSlot } from '../layout/line-slot.tsx'
import { joinClassNames } from '../styles/class-names.ts'
import { styled } from '../styles/styled.tsx'
import { avatarSizeTokens, colorTokens, spaceTokens, strokeTokens } from '../tokens/tokens.stylex.ts'
import { textEmphasis } from '../type/text-styles.ts'
import { typography } from '../type/typography.ts'

type NoticeProps = ComponentProps<'div'> & { readonly size?: 'default' | 'small'; readonly icon?: ReactNode }

/** Something that happened, between the messages. */
export function MwMessageNotice({ size = 'default', icon, className, children, ...rest }: NoticeProps) {
  const { className: own } = stylex.props(typography[size === 'small' ? 'caption' : 'conversation'], styles.notice)
  return (
    <div {...rest} data-size={size} className={joinClassNames(own, className)}>
      <span aria-hidden="true" {...stylex.props(styles.rule, styles.onFirstLine)} />
      <div {...stylex.props(styles.content)}>
        {icon && <LineSlot aria-hidden="true">{icon}</LineSlot>}
        <div {...stylex.props(styles.text, icon !== undefined && styles.besideIcon)}>{children}</div>
      </div>
      <span aria-hidden="true" {...stylex.props(styles.rule, styles.onFirstLine)} />
    </div>
  )
}

export const MwMessageNoticeStrong = styled('span', () => stylex.props(textEmphasis))

type TextProps = ComponentProps<'p'> & { readonly icon?: ReactNode }

/** Its icon stands in the line, so that a text of several lines is centred with it. */
export const MwMessageNoticeText = ({ icon, className, children, ...rest }: TextProps) => (
  <p {...rest} className={joinClassNames(paragraph, className)}>
    {icon && (
      <LineSlot aria-hidden="true" {...stylex.props(styles.inLine)}>
        {icon}
      </LineSlot>
    )}
    {children}
  </p>
)

/** The day that begins below. */
export const MwMessageDayDivider = ({ className, children, ...rest }: ComponentProps<'div'>) => (
  <div role="separator" {...rest} className={joinClassNames(dayDivider, className)}>
    <span aria-hidden="true" {...stylex.props(styles.rule)} />
    {children}
    <span aria-hidden="true" {...stylex.props(styles.rule)} />
  </div>
)

const RULE_COLUMN = `minmax(${avatarSizeTokens.sizeDiameterDefault}, 1fr)`

const styles = stylex.create({
  notice: {
    color: colorTokens.textMuted,
    columnGap: spaceTokens.size3,
    display: 'grid',
    gridTemplateColumns: `${RULE_COLUMN} minmax(0, auto) ${RULE_COLUMN}`,
    paddingInline: spaceTokens.size4,
  },
  dayDivider: {
    alignItems: 'center',
    color: colorTokens.textMuted,
    columnGap: spaceTokens.size3,
    display: 'grid',
    gridTemplateColumns: 'minmax(0, 1fr) auto minmax(0, 1fr)',
    paddingInline: spaceTokens.size4,
  },
  rule: {
    backgroundColor: { default: colorTokens.borderDefault, '@media (forced-colors: active)': 'CanvasText' },
    height: strokeTokens.widthHairline,
  },
  onFirstLine: { marginBlockStart: `calc((1lh - ${strokeTokens.widthHairline}) / 2)` },
  content: { display: 'flex', gap: spaceTokens.size2, justifyContent: 'center', minWidth: 0 },
  text: { minWidth: 0, overflowWrap: 'anywhere', textAlign: 'center' },
  // Centred lines would stand far from the icon.
  besideIcon: { textAlign: 'start' },
  paragraph: { margin: 0, textWrap: 'balance' },
  inLine: { display: 'inline-flex', marginInlineEnd: spaceTokens.size2, verticalAlign: 'top' },
})

const { className: paragraph } = stylex.props(styles.paragraph)
const { className: dayDivider } = stylex.props(typography.caption, styles.dayDivider)
