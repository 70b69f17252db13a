import * as stylex from '@stylexjs/stylex'
import type { ComponentProps } from 'react'
import { MwIcon } from '../icons/icon.tsx'
import { joinClassNames } from '../styles/class-names.ts'
import { styled } from '../styles/styled.tsx'
import { calloutMarker } from '../tokens/markers.stylex.ts'
import { toneThemes } from '../tokens/themes.ts'
import { cornerTokens, spaceTokens, strokeTokens } from '../tokens/tokens.stylex.ts'
import { textTrim } from '../type/text-styles.ts'
import { typography } from '../type/typography.ts'
import { noticeIcon, type NoticeProps, noticeTones } from './notice-tones.ts'

/** A boxed notice among other content. */
export function Callout({
  variant = 'default',
  icon,
  className,
  children,
  ...rest
}: ComponentProps<'div'> & NoticeProps) {
  const shown = noticeIcon({ variant, icon })
  const { className: own } = stylex.props(
    calloutMarker,
    typography.body,
    styles.callout,
    shown ? styles.withIcon : styles.withoutIcon,
    noticeTones[variant],
    toneThemes[variant],
  )
  return (
    <div role="status" {...rest} className={joinClassNames(own, className)}>
      {shown && <MwIcon name={shown} {...stylex.props(styles.icon)} />}
      {children}
    </div>
  )
}

export const MwCalloutTitle = styled('p', () => stylex.props(typography.title, styles.text, textTrim.trim))

export const MwCalloutDescription = styled('p', () =>
  stylex.props(typography.metadata, styles.text, styles.description, textTrim.trim),
)

/** Buttons beside the text; below it where the callout is narrow. */
export const MwCalloutActions = styled('div', () => stylex.props(styles.actions))

const NARROW = '@container callout (max-width: 40rem)'

const styles = stylex.create({
  callout: {
    '--mw-inner-radius': 'initial',
    alignItems: 'center',
    borderRadius: cornerTokens.cornerMedium,
    borderStyle: 'solid',
    borderWidth: strokeTokens.widthHairline,
    containerName: 'callout',
    containerType: 'inline-size',
    display: 'grid',
    minWidth: 0,
    padding: spaceTokens.size4,
    width: '100%',
  },
  withIcon: { gridTemplateColumns: '[icon] auto [text] minmax(0, 1fr) [actions] auto' },
  withoutIcon: { gridTemplateColumns: '[text] minmax(0, 1fr) [actions] auto' },
  icon: {
    alignSelf: 'start',
    gridColumn: 'icon',
    gridRow: 1,
    marginBlock: `calc(${spaceTokens.size0_5} * -1)`,
    marginInlineEnd: spaceTokens.size3,
  },
  text: { gridColumn: 'text', margin: 0, overflowWrap: 'anywhere' },
  description: { marginBlockStart: { default: spaceTokens.size2, ':first-of-type': 0 } },
  actions: {
    alignItems: 'center',
    display: 'flex',
    flexWrap: 'wrap',
    gap: spaceTokens.size2,
    gridColumn: { default: 'actions', [NARROW]: 'text' },
    gridRow: { default: '1 / span 2', [NARROW]: 'auto' },
    justifyContent: { default: 'end', [NARROW]: 'start' },
    // Beside the text, buttons don't make the callout higher.
    marginBlockEnd: { default: `calc(${spaceTokens.size1_5} * -1)`, [NARROW]: 0 },
    marginBlockStart: { default: `calc(${spaceTokens.size1_5} * -1)`, [NARROW]: spaceTokens.size2 },
    marginInlineStart: { default: spaceTokens.size3, [NARROW]: 0 },
  },
})
