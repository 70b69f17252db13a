import * as stylex from '@stylexjs/stylex'
import type { ComponentProps, ReactNode } from 'react'
import { CollapsiblePanel, CollapsibleRoot, CollapsibleTrigger } from '#kit/overlays/collapsible/collapsible-parts.ts'
import { MwIcon } from '../icons/icon.tsx'
import { joinClassNames } from '../styles/class-names.ts'
import { focusStyles } from '../styles/focus-styles.ts'
import { styled } from '../styles/styled.tsx'
import { colorTokens, cornerTokens, motionTokens, spaceTokens } from '../tokens/tokens.stylex.ts'
import { textCutAtStart } from '../type/text-styles.ts'
import { typography } from '../type/typography.ts'

/** Where an error came from. */
export const StackTrace = styled('div', () => stylex.props(typography.code, styles.trace), { role: 'group' })

export const MwStackTraceMessage = styled('p', () => stylex.props(styles.message))

type FrameProps = ComponentProps<'div'> & {
  /** The file and the line; where it is too long, it loses its beginning. */
  readonly location?: ReactNode
  /** It isn't the application's own code. */
  readonly library?: boolean
}

/** A function on the way to the error. */
export function MwStackTraceFrame({ location, library, className, children, ...rest }: FrameProps) {
  const { className: own } = stylex.props(styles.wide, styles.frame, library && styles.muted)
  return (
    <div data-library={library || undefined} {...rest} className={joinClassNames(own, className)}>
      <span {...stylex.props(styles.function)}>{children}</span>
      {location !== undefined && location !== null && (
        <span {...stylex.props(textCutAtStart, styles.location)}>
          <bdi>{location}</bdi>
        </span>
      )}
    </div>
  )
}

type FramesProps = Omit<ComponentProps<typeof CollapsibleRoot>, 'children'> & {
  readonly label: ReactNode
  readonly children?: ReactNode
}

/** Frames that are folded away. */
export const MwStackTraceFrames = ({ label, className, children, ...rest }: FramesProps) => (
  <CollapsibleRoot {...rest} className={joinClassNames(frames, typeof className === 'string' ? className : undefined)}>
    <CollapsibleTrigger className={trigger}>
      {label}
      <MwIcon name="chevron" size="small" {...stylex.props(styles.chevron)} />
    </CollapsibleTrigger>
    <CollapsiblePanel {...stylex.props(styles.wide, styles.frames)}>{children}</CollapsiblePanel>
  </CollapsibleRoot>
)

const styles = stylex.create({
  trace: {
    backgroundColor: colorTokens.backgroundMuted,
    borderRadius: cornerTokens.cornerMedium,
    color: colorTokens.textDefault,
    columnGap: spaceTokens.size4,
    display: 'grid',
    gridTemplateColumns: 'max-content minmax(0, 1fr)',
    minWidth: 0,
    overflowX: 'auto',
    padding: spaceTokens.size3,
    rowGap: spaceTokens.size1,
  },
  wide: { display: 'grid', gridColumn: '1 / -1', gridTemplateColumns: 'subgrid' },
  message: {
    color: colorTokens.textDestructive,
    gridColumn: '1 / -1',
    margin: 0,
    overflowWrap: 'anywhere',
    whiteSpace: 'pre-wrap',
  },
  frame: { alignItems: 'baseline' },
  muted: { color: colorTokens.textMuted },
  function: { whiteSpace: 'nowrap' },
  location: { color: colorTokens.textMuted, textAlign: { default: 'right', ':is(:dir(rtl))': 'left' } },
  frames: { rowGap: spaceTokens.size1 },
  trigger: {
    alignItems: 'center',
    backgroundColor: 'transparent',
    borderRadius: cornerTokens.cornerSmall,
    borderStyle: 'none',
    color: { default: colorTokens.textMuted, ':is(:hover, [data-preview~="hover"])': colorTokens.textDefault },
    cursor: 'pointer',
    display: 'flex',
    gap: spaceTokens.size1,
    gridColumn: '1 / -1',
    justifySelf: 'start',
    margin: 0,
    padding: 0,
    textAlign: 'start',
  },
  chevron: {
    rotate: { default: '0deg', ':is([aria-expanded="true"] > *)': '90deg' },
    transitionDuration: motionTokens.durationFast,
    transitionProperty: 'rotate',
  },
})

const { className: frames } = stylex.props(styles.wide, styles.frames)
const { className: trigger } = stylex.props(typography.code, focusStyles.ring, styles.trigger)
