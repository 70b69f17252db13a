import * as stylex from '@stylexjs/stylex'
import { type ReactNode, useLayoutEffect, useRef, useState } from 'react'
import { MwButtonSpinner, restingIcon } from '#design/button/button-spinner.tsx'
import { Button, type ButtonProps } from '#design/button/button.tsx'
import { IconButton } from '#design/button/icon-button.tsx'
import { MwPanelHeaderActions, PanelHeader } from '#design/frame/panel-header.tsx'
import { MwShellHeader } from '#design/frame/shell-header.tsx'
import { type IconName, MwIcon } from '#design/icons/icon.tsx'
import { MwMenuContent, MwMenuItem } from '#design/menus/menu.tsx'
import { colorTokens, spaceTokens } from '#design/tokens/tokens.stylex.ts'
import { typography } from '#design/type/typography.ts'
import { MenuTrigger } from '#kit/menus/menu/menu-parts.tsx'
import { MenuRoot } from '#kit/menus/menu/menu-root.tsx'

export type HeaderAction = {
  readonly key: string
  readonly label: string
  readonly icon: IconName
  /** Its button waits for a promise. */
  readonly onClick: () => unknown
  readonly disabled?: boolean
  readonly variant?: ButtonProps['variant']
  /** Stays in view when the others fold into the menu. */
  readonly primary?: boolean
  /** What the press does, for whoever lets an agent press it. */
  readonly confirm?: string
}

export type HeaderLink = { readonly key: string; readonly label: string; readonly href?: string }

type TrailHeaderProps = {
  readonly start?: ReactNode
  readonly crumb: ReactNode
  readonly status?: ReactNode
  readonly actions: readonly HeaderAction[]
  readonly links?: readonly HeaderLink[]
  readonly trailing?: ReactNode
}

/** The header of a trail's page. What doesn't fit loses its labels first, then goes into a menu. */
export function TrailHeader({ start, crumb, status, actions, links = [], trailing }: TrailHeaderProps) {
  const signature = JSON.stringify([
    actions.map(({ key, label, disabled }) => [key, label, disabled]),
    links.map(({ key, label, href }) => [key, label, href]),
  ])
  const { mode, ref } = useHeaderMode(signature, status)
  const isMenu = mode === 'menu'
  const folded = actions.filter(({ primary }) => !primary)
  return (
    <MwShellHeader placement="flow" data-slot="pane-header">
      <PanelHeader>
        <div ref={ref} {...stylex.props(styles.row)}>
          {start}
          <div {...stylex.props(styles.crumb, !isMenu && styles.readable)}>{crumb}</div>
          <MwPanelHeaderActions>
            {status}
            {actions.map(
              action =>
                (!isMenu || action.primary) && <ActionButton {...action} key={action.key} isIcon={mode !== 'full'} />,
            )}
            {!isMenu && links.map(link => <OutsideLink {...link} key={link.key} />)}
            {isMenu && folded.length + links.length > 0 && <MoreActions actions={folded} links={links} />}
            {trailing}
          </MwPanelHeaderActions>
        </div>
      </PanelHeader>
    </MwShellHeader>
  )
}

const MODES = ['full', 'icons', 'menu'] as const

/** Starts at "full" for each width and each set of actions, and steps down until all of it fits. */
function useHeaderMode(signature: string, status: ReactNode) {
  const ref = useRef<HTMLDivElement>(null)
  const [width, setWidth] = useState(0)
  const [chosen, setChosen] = useState({ step: 0, width, signature })
  const isCurrent = chosen.width === width && chosen.signature === signature
  const step = isCurrent ? chosen.step : 0

  useLayoutEffect(() => {
    const element = ref.current
    if (!element) return undefined
    const observer = new ResizeObserver(() => setWidth(element.clientWidth))
    observer.observe(element)
    return () => observer.disconnect()
  }, [])
  useLayoutEffect(() => {
    const element = ref.current
    if (!element || element.clientWidth === 0 || step === MODES.length - 1) return
    if (element.scrollWidth > element.clientWidth) setChosen({ step: step + 1, width, signature })
  }, [step, width, signature, status])
  return { mode: MODES[step], ref }
}

type ActionButtonProps = HeaderAction & { readonly isIcon: boolean }

const ActionButton = ({ label, icon, onClick, disabled, variant = 'ghost', confirm, isIcon }: ActionButtonProps) => (
  <Button
    variant={variant}
    size={isIcon ? 'icon-small' : 'small'}
    disabled={disabled}
    onClick={onClick}
    data-agent-confirm={confirm}
    {...(isIcon && { 'aria-label': label, title: label })}
  >
    <MwButtonSpinner size="small" />
    <MwIcon name={icon} className={restingIcon} />
    {!isIcon && label}
  </Button>
)

const outside = { target: '_blank', rel: 'noreferrer' }

const OutsideLink = ({ label, href }: HeaderLink) =>
  href ? (
    <a href={href} {...outside} {...stylex.props(typography.code, styles.link)}>
      {label}
      <MwIcon name="arrowUpRight" size="small" />
    </a>
  ) : (
    <span {...stylex.props(typography.code, styles.muted)}>{label}</span>
  )

type MoreActionsProps = Required<Pick<TrailHeaderProps, 'actions' | 'links'>>

const MoreActions = ({ actions, links }: MoreActionsProps) => (
  <MenuRoot>
    <MenuTrigger render={<IconButton icon="more" aria-label="More actions" title="More actions" />} />
    <MwMenuContent align="end">
      {actions.map(({ key, label, icon, disabled, onClick, confirm }) => (
        <MwMenuItem key={key} disabled={disabled} onSelect={onClick} data-agent-confirm={confirm}>
          <MwIcon name={icon} />
          {label}
        </MwMenuItem>
      ))}
      {links.map(({ key, label, href }) => (
        <MwMenuItem key={key} disabled={!href} onSelect={() => window.open(href, '_blank', 'noreferrer')}>
          {label}
        </MwMenuItem>
      ))}
    </MwMenuContent>
  </MenuRoot>
)

const styles = stylex.create({
  row: {
    alignItems: 'center',
    display: 'flex',
    flexGrow: 1,
    gap: spaceTokens.size2,
    minWidth: 0,
    overflowX: 'clip',
  },
  crumb: {
    alignItems: 'center',
    display: 'flex',
    flexBasis: 0,
    flexGrow: 1,
    gap: spaceTokens.size2,
    minWidth: 0,
    overflow: 'hidden',
  },
  /** A title of which nothing is left tells nothing: labels give way before. Buttons never do. */
  readable: { minWidth: '10rem' },
  link: {
    alignItems: 'center',
    color: colorTokens.textDefault,
    display: 'inline-flex',
    marginInlineStart: spaceTokens.size1,
    whiteSpace: 'nowrap',
  },
  muted: { color: colorTokens.textMuted, whiteSpace: 'nowrap' },
})

/** The pieces of a header's crumb. */
export const crumbStyles = stylex.create({
  fixed: { flexShrink: 0, whiteSpace: 'nowrap' },
  title: { minWidth: 0, overflow: 'hidden', textOverflow: 'ellipsis', whiteSpace: 'nowrap' },
  counts: { display: 'inline-flex', flexShrink: 0 },
})
