import * as stylex from '@stylexjs/stylex'
import { OutlineButton } from '#design/button/button.tsx'
import { MwIcon } from '#design/icons/icon.tsx'
import { MwStatusPillDot } from '#design/indicators/status-pill.tsx'
import { MwSidebarMenuItem } from '#design/sidebar/sidebar-menu-item.tsx'
import {
  MwSidebarMenu,
  MwSidebarMenuBadge,
  MwSidebarMenuButton,
  MwSidebarMenuText,
} from '#design/sidebar/sidebar-menu.tsx'
import {
  MwSidebar,
  MwSidebarFooter,
  MwSidebarGroup,
  MwSidebarGroupLabel,
  MwSidebarHeader,
  MwSidebarNav,
} from '#design/sidebar/sidebar.tsx'
import { colorTokens, cornerTokens, spaceTokens } from '#design/tokens/tokens.stylex.ts'
import { KeyboardKey } from '#design/type/keyboard-key.tsx'
import { Caption, MutedText, Text } from '#design/type/text.tsx'
import { typography } from '#design/type/typography.ts'
import type { OpsData } from './ops-data.ts'
import { opsHosts } from './ops-hosts.ts'
import { type OpsSectionId, opsSections, sectionCount } from './ops-sections.ts'

type OpsSidebarProps = {
  readonly activeSection: OpsSectionId
  readonly isDev: boolean
  readonly data: OpsData | undefined
  readonly auditCount: number
  readonly onNavigate: (section: OpsSectionId) => void
  readonly onOpenCommand: () => void
  readonly onOpenAudit: () => void
  readonly onExit: () => void
}

const groups = [
  { group: 'top', label: undefined },
  { group: 'operations', label: 'Operations' },
  { group: 'support', label: 'Customer support' },
] as const

export function OpsSidebar(props: OpsSidebarProps) {
  const { activeSection, isDev, data, auditCount, onNavigate, onOpenCommand, onOpenAudit, onExit } = props
  return (
    <MwSidebar fluid aria-label="Ops console sections">
      <MwSidebarHeader>
        <span aria-hidden="true" {...stylex.props(typography.label, styles.mark)}>
          H
        </span>
        <Text variant="label">harborloom</Text>
        <MutedText>Ops</MutedText>
      </MwSidebarHeader>
      <div {...stylex.props(styles.head)}>
        <div {...stylex.props(styles.environment)}>
          <MwStatusPillDot tone={isDev ? 'warning' : 'active'} />
          <Text variant="label">{isDev ? 'Development' : 'Production'}</Text>
          <Caption>{isDev ? opsHosts.development : opsHosts.production}</Caption>
        </div>
        <OutlineButton align="start" onClick={onOpenCommand} className={stylex.props(styles.command).className}>
          <MwIcon name="search" size="small" />
          <MutedText className={stylex.props(styles.grow).className}>Jump to anything…</MutedText>
          <KeyboardKey>⌘K</KeyboardKey>
        </OutlineButton>
      </div>
      <MwSidebarNav aria-label="Sections">
        {groups.map(({ group, label }) => (
          <MwSidebarGroup key={group}>
            {label && <MwSidebarGroupLabel>{label}</MwSidebarGroupLabel>}
            <MwSidebarMenu>
              {opsSections
                .filter(section => section.group === group)
                .map(({ id, icon, label: name }) => (
                  <SidebarRow
                    key={id}
                    icon={icon}
                    label={name}
                    count={sectionCount(id, data)}
                    isActive={id === activeSection}
                    onClick={() => onNavigate(id)}
                  />
                ))}
            </MwSidebarMenu>
          </MwSidebarGroup>
        ))}
      </MwSidebarNav>
      <MwSidebarFooter>
        <MwSidebarMenu>
          <SidebarRow icon="clock" label="Audit log" count={auditCount} onClick={onOpenAudit} />
          <SidebarRow icon="arrowLeft" label="Back to app" onClick={onExit} />
        </MwSidebarMenu>
      </MwSidebarFooter>
    </MwSidebar>
  )
}

type SidebarRowProps = {
  readonly icon: Parameters<typeof MwIcon>[0]['name']
  readonly label: string
  readonly count?: number | undefined
  readonly isActive?: boolean
  readonly onClick: () => void
}

const SidebarRow = ({ icon, label, count, isActive = false, onClick }: SidebarRowProps) => (
  <MwSidebarMenuItem>
    <MwSidebarMenuButton isActive={isActive} aria-current={isActive ? 'page' : undefined} onClick={onClick}>
      <MwIcon name={icon} />
      <MwSidebarMenuText>{label}</MwSidebarMenuText>
      {count !== undefined && <MwSidebarMenuBadge variant="neutral">{count}</MwSidebarMenuBadge>}
    </MwSidebarMenuButton>
  </MwSidebarMenuItem>
)

const styles = stylex.create({
  mark: {
    alignItems: 'center',
    backgroundColor: colorTokens.backgroundTrack,
    borderRadius: cornerTokens.cornerSmall,
    display: 'inline-flex',
    height: '1.5rem',
    justifyContent: 'center',
    width: '1.5rem',
  },
  head: {
    display: 'grid',
    gap: spaceTokens.size2,
    paddingBlockStart: spaceTokens.size4,
    paddingInline: spaceTokens.size4,
  },
  environment: { alignItems: 'center', display: 'flex', flexWrap: 'wrap', gap: spaceTokens.size2 },
  command: { width: '100%' },
  grow: { flexGrow: 1, textAlign: 'start' },
})
