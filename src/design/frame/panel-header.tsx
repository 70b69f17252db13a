import * as stylex from '@stylexjs/stylex'
import type { ComponentProps, ReactElement, ReactNode } from 'react'
import { renderElement } from '#kit/core/react/render-element.ts'
import { type IconName, MwIcon } from '../icons/icon.tsx'
import { joinClassNames } from '../styles/class-names.ts'
import { focusStyles } from '../styles/focus-styles.ts'
import { styled } from '../styles/styled.tsx'
import { dotSizeTokens } from '../tokens/component-tokens.stylex.ts'
import {
  colorTokens,
  cornerTokens,
  dimensionTokens,
  iconSizeTokens,
  spaceTokens,
  strokeTokens,
} from '../tokens/tokens.stylex.ts'
import { typography } from '../type/typography.ts'

/** The row at the top of a pane. It adapts to its own width. */
export const PanelHeader = ({ className, ...rest }: ComponentProps<'div'>) => (
  <div {...rest} data-slot="panel-header" className={joinClassNames(header, className)} />
)

type TitleProps = ComponentProps<'h2'> & {
  readonly icon?: IconName
  /** It opens a menu. */
  readonly menu?: boolean
  /** What it is instead of a heading, such as a button. */
  readonly render?: ReactElement
}

export function MwPanelHeaderTitle({ icon, menu, render, className, children, ...rest }: TitleProps) {
  const { className: own } = stylex.props(
    typography.title,
    styles.title,
    render && [styles.pressableTitle, focusStyles.ring],
  )
  const content = (
    <>
      {icon && <MwIcon name={icon} className={muted} />}
      <span dir="auto" className={line}>
        {children}
      </span>
      {menu && <MwIcon name="chevronDown" size="small" className={muted} />}
    </>
  )
  const props = { title: plainText(children), ...rest, className: joinClassNames(own, className), children: content }
  return renderElement('h2', props, render, {})
}

type StatusProps = ComponentProps<'p'> & { readonly dot?: boolean }

/** What is going on now. */
export const MwPanelHeaderStatus = ({ dot = true, className, children, ...rest }: StatusProps) => (
  <p {...rest} data-slot="panel-header-status" className={joinClassNames(status, className)}>
    {dot && <span aria-hidden="true" {...stylex.props(styles.dot)} />}
    {children}
  </p>
)

export function MwPanelHeaderSubtitle({ className, children, ...rest }: ComponentProps<'p'>) {
  const text = plainText(children)
  return (
    <p title={text} {...rest} className={joinClassNames(subtitle, className)}>
      <span aria-hidden="true" {...stylex.props(styles.divider)} />
      <span className={text === undefined ? parts : line}>{children}</span>
    </p>
  )
}

export const MwPanelHeaderActions = styled('div', () => stylex.props(styles.actions))

/** What gives way to the open search of a narrow header. */
export const MwPanelHeaderExtras = styled('div', () => stylex.props(styles.extras))

const plainText = (children: ReactNode) =>
  typeof children === 'string' || typeof children === 'number' ? String(children) : undefined

const MEDIUM = '@container panel-header (max-width: 48rem)'
const SMALL = '@container panel-header (max-width: 28rem)'
const BESIDE_OPEN_SEARCH = ':is([data-slot="panel-header"]:has([data-slot="panel-header-search"][data-open]) *)'
const WITH_STATUS = ':is([data-slot="panel-header"]:has(> [data-slot="panel-header-status"]) > *)'
const TITLE_WIDTH = dimensionTokens.widthPaneTitleMinimum

const styles = stylex.create({
  header: {
    alignItems: 'center',
    containerName: 'panel-header',
    containerType: 'inline-size',
    display: 'flex',
    gap: spaceTokens.size2,
    minWidth: 0,
    width: '100%',
  },
  title: {
    '--mw-title-minimum': {
      default: TITLE_WIDTH,
      // Its icon stands before it, with the gap.
      ':not(:first-child)': `calc(${TITLE_WIDTH} - 1.75rem)`,
    },
    alignItems: 'center',
    display: { default: 'flex', [MEDIUM]: { default: 'flex', [BESIDE_OPEN_SEARCH]: 'none' } },
    flexShrink: 1,
    gap: spaceTokens.size2,
    margin: 0,
    minWidth: {
      default: 0,
      // A short title isn't held wider than it is.
      [SMALL]: { default: `calc-size(max-content, min(size, 100%, var(--mw-title-minimum)))`, [WITH_STATUS]: 0 },
    },
  },
  pressableTitle: {
    backgroundColor: 'transparent',
    borderRadius: cornerTokens.cornerSmall,
    borderStyle: 'none',
    cursor: 'pointer',
    padding: 0,
    textAlign: 'start',
  },
  line: { minWidth: 0, overflow: 'hidden', textOverflow: 'ellipsis', whiteSpace: 'nowrap' },
  muted: { color: colorTokens.textMuted },
  status: {
    alignItems: 'center',
    color: colorTokens.textMuted,
    display: { default: 'flex', [MEDIUM]: { default: 'flex', [BESIDE_OPEN_SEARCH]: 'none' } },
    flexShrink: 0,
    gap: spaceTokens.size1,
    margin: 0,
  },
  dot: {
    backgroundColor: colorTokens.backgroundPresenceVivid,
    borderRadius: cornerTokens.cornerFull,
    forcedColorAdjust: 'none',
    height: dotSizeTokens.diameterDefault,
    width: dotSizeTokens.diameterDefault,
  },
  subtitle: {
    alignItems: 'center',
    color: colorTokens.textMuted,
    display: { default: 'flex', [MEDIUM]: { default: 'flex', [BESIDE_OPEN_SEARCH]: 'none' }, [SMALL]: 'none' },
    flexBasis: 0,
    flexGrow: 1,
    flexShrink: 1,
    gap: spaceTokens.size2,
    margin: 0,
    minWidth: 0,
  },
  divider: {
    backgroundColor: colorTokens.borderDefault,
    flexShrink: 0,
    height: iconSizeTokens.sizeWidthSmall,
    width: strokeTokens.widthHairline,
  },
  parts: { alignItems: 'center', display: 'flex', gap: spaceTokens.size1, minWidth: 0 },
  actions: {
    alignItems: 'center',
    display: 'flex',
    flexGrow: { default: 0, [MEDIUM]: { default: 0, [BESIDE_OPEN_SEARCH]: 1 } },
    flexShrink: 0,
    gap: spaceTokens.size1,
    marginInlineStart: 'auto',
    minWidth: 0,
  },
  extras: { display: { default: 'contents', [MEDIUM]: { default: 'contents', [BESIDE_OPEN_SEARCH]: 'none' } } },
})

const { className: header } = stylex.props(styles.header)
const { className: line } = stylex.props(styles.line)
const { className: muted } = stylex.props(styles.muted)
const { className: status } = stylex.props(typography.metadata, styles.status)
const { className: subtitle } = stylex.props(typography.metadata, styles.subtitle)
const { className: parts } = stylex.props(styles.parts)
