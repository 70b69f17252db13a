import * as stylex from '@stylexjs/stylex'
import type { ComponentProps } from 'react'
import { joinClassNames } from '../styles/class-names.ts'
import { styled } from '../styles/styled.tsx'
import { dotSizeTokens } from '../tokens/component-tokens.stylex.ts'
import { colorTokens, cornerTokens, iconSizeTokens, spaceTokens, strokeTokens } from '../tokens/tokens.stylex.ts'
import { Time } from '../type/time.tsx'
import { typography } from '../type/typography.ts'

/** What happened, one after the other. */
export const Timeline = styled('ol', () => stylex.props(styles.list))

type ItemProps = ComponentProps<'li'> & { readonly tone?: keyof typeof tones }

export function MwTimelineItem({ tone = 'neutral', className, children, ...rest }: ItemProps) {
  return (
    <li data-tone={tone} {...rest} className={joinClassNames(item, className)}>
      <span aria-hidden="true" {...stylex.props(styles.dot, tones[tone])} />
      <div {...stylex.props(styles.content)}>{children}</div>
    </li>
  )
}

export const MwTimelineTitle = styled('p', () => stylex.props(typography.itemTitle, styles.title))

export const MwTimelineTime = styled(Time, () => stylex.props(typography.metadata, styles.time))

export const MwTimelineDescription = styled('p', () => stylex.props(typography.metadata, styles.description))

const styles = stylex.create({
  list: { display: 'grid', listStyle: 'none', margin: 0, minWidth: 0, padding: 0 },
  item: {
    // The line to the next dot stops half a dot short of both.
    '::before': {
      backgroundColor: colorTokens.borderDefault,
      borderRadius: cornerTokens.cornerFull,
      bottom: `calc(${dotSizeTokens.diameterDefault} - 0.5lh)`,
      content: { default: '""', ':last-child': 'none' },
      insetInlineStart: `calc((${iconSizeTokens.sizeWidthMedium} - ${strokeTokens.widthOutline}) / 2)`,
      position: 'absolute',
      top: `calc(0.5lh + ${dotSizeTokens.diameterDefault})`,
      width: strokeTokens.widthOutline,
    },
    columnGap: spaceTokens.size2,
    display: 'grid',
    gridTemplateColumns: `${iconSizeTokens.sizeWidthMedium} minmax(0, 1fr)`,
    paddingBlockEnd: { default: spaceTokens.size3, ':last-child': 0 },
    position: 'relative',
  },
  dot: {
    borderRadius: cornerTokens.cornerFull,
    forcedColorAdjust: 'none',
    height: dotSizeTokens.diameterDefault,
    justifySelf: 'center',
    marginBlockStart: `calc((1lh - ${dotSizeTokens.diameterDefault}) / 2)`,
    width: dotSizeTokens.diameterDefault,
  },
  content: {
    alignItems: 'baseline',
    columnGap: spaceTokens.size2,
    display: 'flex',
    flexWrap: 'wrap',
    minWidth: 0,
    rowGap: spaceTokens.size0_5,
  },
  title: {
    color: colorTokens.textDefault,
    flexBasis: 0,
    flexGrow: 1,
    flexShrink: 1,
    margin: 0,
    minWidth: 0,
  },
  time: { flexShrink: 0 },
  description: {
    color: colorTokens.textMuted,
    flexBasis: '100%',
    margin: 0,
    minWidth: 0,
    overflowWrap: 'anywhere',
  },
})

const tones = stylex.create({
  neutral: { backgroundColor: colorTokens.backgroundTrackHover },
  success: { backgroundColor: colorTokens.backgroundSuccess },
  warning: { backgroundColor: colorTokens.backgroundWarning },
  destructive: { backgroundColor: colorTokens.backgroundDestructive },
  accent: { backgroundColor: colorTokens.backgroundAccent },
})

const { className: item } = stylex.props(typography.itemTitle, styles.item)
