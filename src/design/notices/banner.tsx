import * as stylex from '@stylexjs/stylex'
import type { ComponentProps } from 'react'
import { MwIcon } from '../icons/icon.tsx'
import { joinClassNames } from '../styles/class-names.ts'
import { styled } from '../styles/styled.tsx'
import { toneThemes } from '../tokens/themes.ts'
import { motionTokens, spaceTokens, strokeTokens } from '../tokens/tokens.stylex.ts'
import { typography } from '../type/typography.ts'
import { noticeIcon, type NoticeProps, noticeTones } from './notice-tones.ts'

/** A notice across the top of a pane or a page. */
export function Banner({
  variant = 'default',
  icon,
  className,
  children,
  ...rest
}: ComponentProps<'div'> & NoticeProps) {
  const shown = noticeIcon({ variant, icon })
  const { className: own } = stylex.props(typography.body, styles.banner, noticeTones[variant], toneThemes[variant])
  return (
    <div role="status" {...rest} className={joinClassNames(own, className)}>
      {shown && <MwIcon name={shown} />}
      {children}
    </div>
  )
}

export const MwBannerText = styled('p', () => stylex.props(styles.text))

export const MwBannerActions = styled('div', () => stylex.props(styles.actions))

const slideDown = stylex.keyframes({ from: { opacity: 0, translate: `0 calc(${spaceTokens.size2} * -1)` } })

const styles = stylex.create({
  banner: {
    '--mw-inner-radius': 'initial',
    alignItems: 'center',
    animationDuration: motionTokens.durationStandard,
    animationName: { default: slideDown, '@media (prefers-reduced-motion: reduce)': 'none' },
    animationTimingFunction: motionTokens.easingStandard,
    borderBlockEndStyle: 'solid',
    borderBlockEndWidth: strokeTokens.widthHairline,
    columnGap: spaceTokens.size3,
    display: 'flex',
    flexWrap: 'wrap',
    minWidth: 0,
    paddingBlock: spaceTokens.size2,
    paddingInlineEnd: spaceTokens.size4,
    paddingInlineStart: `var(--window-buttons, ${spaceTokens.size4})`,
    rowGap: spaceTokens.size2,
    width: '100%',
  },
  text: { flexBasis: 'auto', flexGrow: 1, flexShrink: 1, margin: 0, minWidth: 0, overflowWrap: 'anywhere' },
  actions: { alignItems: 'center', display: 'flex', flexShrink: 0, flexWrap: 'wrap', gap: spaceTokens.size2 },
})
