import * as stylex from '@stylexjs/stylex'
import type { ReactNode } from 'react'
import { MwIcon, type IconName } from '#design/icons/icon.tsx'
import { UnreadDot } from '#design/indicators/unread-dot.tsx'
import { MwSidebarMenuItem } from '#design/sidebar/sidebar-menu-item.tsx'
import {
  MwSidebarMenu,
  MwSidebarMenuBadge,
  MwSidebarMenuDescription,
  MwSidebarMenuText,
} from '#design/sidebar/sidebar-menu.tsx'
import { colorTokens, cornerTokens, spaceTokens } from '#design/tokens/tokens.stylex.ts'
import { PlaceRow } from '../place/place-row.tsx'

export type BuiltInPagesProps = {
  readonly changes?: { readonly href?: string; readonly unread?: boolean; readonly attentionCount?: number }
  readonly health?: { readonly href?: string; readonly tone: keyof typeof tones; readonly detail?: string }
  readonly devTools?: { readonly open: boolean; readonly overrides: number; readonly onOpen: () => void }
  /** The open page or channel. */
  readonly activeId?: string
  readonly onSelect: (page: 'changes' | 'health') => void
  readonly onPreload: (page: 'changes' | 'health') => void
}

/** The pages that the application adds to a server, and what developers need. */
export function BuiltInPages({ changes, health, devTools, activeId, onSelect, onPreload }: BuiltInPagesProps) {
  const page = (id: 'changes' | 'health') => ({
    isActive: activeId === id,
    onSelect: () => onSelect(id),
    onPreload: () => onPreload(id),
  })
  return (
    <MwSidebarMenu>
      {changes && (
        <Row {...page('changes')} icon="commit" href={changes.href} unread={changes.unread}>
          Changes
          {changes.attentionCount ? <MwSidebarMenuBadge>{changes.attentionCount}</MwSidebarMenuBadge> : null}
          {changes.unread && activeId !== 'changes' && <UnreadDot placement="edge" />}
        </Row>
      )}
      {health && (
        <Row {...page('health')} icon="activity" href={health.href}>
          <MwSidebarMenuText>
            <span {...stylex.props(styles.title)}>
              Main health
              <span aria-hidden="true" {...stylex.props(styles.dot, tones[health.tone])} />
            </span>
            {health.detail && <MwSidebarMenuDescription>{health.detail}</MwSidebarMenuDescription>}
          </MwSidebarMenuText>
        </Row>
      )}
      {devTools && (
        <Row icon="tool" isActive={devTools.open} onSelect={devTools.onOpen}>
          Dev tools
          {devTools.overrides > 0 && <MwSidebarMenuBadge>{devTools.overrides}</MwSidebarMenuBadge>}
        </Row>
      )}
    </MwSidebarMenu>
  )
}

type RowProps = {
  readonly icon: IconName
  readonly href?: string
  readonly isActive: boolean
  readonly unread?: boolean
  readonly onSelect: () => void
  readonly onPreload?: () => void
  readonly children: ReactNode
}

const Row = ({ icon, children, ...row }: RowProps) => (
  <MwSidebarMenuItem>
    <PlaceRow {...row}>
      <MwIcon name={icon} weight={row.isActive ? 'fill' : 'regular'} />
      {children}
    </PlaceRow>
  </MwSidebarMenuItem>
)

const styles = stylex.create({
  title: { alignItems: 'center', display: 'flex', gap: spaceTokens.size2 },
  dot: {
    borderRadius: cornerTokens.cornerFull,
    flexShrink: 0,
    forcedColorAdjust: 'none',
    height: '0.5rem',
    width: '0.5rem',
  },
})
const tones = stylex.create({
  healthy: { backgroundColor: colorTokens.backgroundPresenceVivid },
  warning: { backgroundColor: colorTokens.backgroundWarning },
  danger: { backgroundColor: colorTokens.backgroundDestructive },
})
