import * as stylex from '@stylexjs/stylex'
import { useRef, useState } from 'react'
import { flushSync } from 'react-dom'
import { useParams } from '@tanstack/react-router'
import { LinkButton } from '#design/button/link-button.tsx'
import { MwShellBar, MwShellCard, MwShellMain, MwShellRow } from '#design/frame/shell-panes.tsx'
import { MwShellScrollPane } from '#design/frame/shell-scroll.tsx'
import { MwShellSidebarPanel } from '#design/frame/shell-sidebar-panel.tsx'
import { MwShellSurface } from '#design/frame/shell-surface.tsx'
import { Shell } from '#design/frame/shell.tsx'
import { MwStack } from '#design/layout/stacks.tsx'
import { Banner, MwBannerActions, MwBannerText } from '#design/notices/banner.tsx'
import { useFeatureFlags } from '#src/backend/flags/feature-flags.ts'
import { useMediaQuery } from '#src/backend/page-state.ts'
import { useMinuteClock } from '#src/lib/time/clock.ts'
import { useNavigateTo } from '#src/navigation/navigation.ts'
import { OpsAuditLog } from '../audit/ops-audit-log.tsx'
import { voiceCapHours } from '../flags/flag-readings.ts'
import { OpsInspector } from '../inspector/ops-inspector.tsx'
import { OpsPalette } from '../palette/ops-palette.tsx'
import { OpsHeader } from './ops-header.tsx'
import { opsHosts } from './ops-hosts.ts'
import { OpsSectionBody } from './ops-section-body.tsx'
import { normalizeSection, type OpsSectionId, opsSections } from './ops-sections.ts'
import { OpsSidebar } from './ops-sidebar.tsx'
import type { OpsTarget } from './ops-values.ts'
import { useOpsConsoleData } from './use-ops-console-data.ts'

/** Where the frame has no room for panes side by side. */
const NARROW = '(max-width: 48rem)'

/** The operators' own screen, outside the workspace: the whole service, and what they may change of it. */
export function OpsConsole() {
  const { section: wanted } = useParams({ strict: false })
  const navigateTo = useNavigateTo()
  const { isDev } = useFeatureFlags()
  const [isPaletteOpen, setPaletteOpen] = useState(false)
  const [isAuditOpen, setAuditOpen] = useState(false)
  /** The last one is shown; those before it are the way back. */
  const [inspected, setInspected] = useState<readonly OpsTarget[]>([])
  const isNarrow = useMediaQuery(NARROW)
  /** Beside the section it stays open; where there is no room for both, it covers the section until one is chosen. */
  const [isSidebarKept, setSidebarKept] = useState(true)
  const [isMenuOpen, setMenuOpen] = useState(false)
  useMinuteClock() // draws the ages of things anew
  const ops = useOpsConsoleData(() => setPaletteOpen(open => !open))

  const { data, loading, error, growthWindow } = ops
  const active = normalizeSection(wanted)
  const { label, subtitle } = opsSections.find(({ id }) => id === active) ?? opsSections[0]
  const defaultVoiceCap = voiceCapHours(data?.flags ?? [])
  const navigate = (id: OpsSectionId) => {
    setMenuOpen(false)
    navigateTo(id === 'overview' ? '/ops' : `/ops/${id}`)
  }
  const openAudit = () => setAuditOpen(true)
  const inspect = (next: OpsTarget) => setInspected([next])
  const target = inspected.at(-1)
  const section = useRef<HTMLDivElement>(null)
  /** The keyboard goes on at the record's row, where the section has one. */
  const closeInspector = () => {
    const row = section.current?.querySelector<HTMLElement>('[aria-selected=true] button')
    flushSync(() => setInspected([]))
    const next = row ?? section.current
    next?.focus()
  }

  return (
    <Shell
      fullScreen
      sidebarOpen={isNarrow ? isMenuOpen : isSidebarKept}
      onSidebarOpenChange={isNarrow ? setMenuOpen : setSidebarKept}
    >
      <MwShellSurface>
        <MwShellRow>
          <MwShellSidebarPanel>
            <MwShellBar attached className={stylex.props(styles.sidebar).className}>
              <OpsSidebar
                activeSection={active}
                isDev={isDev}
                data={data}
                auditCount={data?.overview.auditCount ?? 0}
                onNavigate={id => {
                  if (isNarrow) setInspected([]) // it would cover the section
                  navigate(id)
                }}
                onOpenCommand={() => setPaletteOpen(true)}
                onOpenAudit={openAudit}
                onExit={() => navigateTo('/')}
              />
            </MwShellBar>
          </MwShellSidebarPanel>
          <MwShellCard hidden={isNarrow && isMenuOpen}>
            <MwShellMain hiddenOnNarrow={data && target !== undefined}>
              {isDev && (
                <Banner variant="warning">
                  <MwBannerText className={stylex.props(styles.bannerText).className}>
                    Development environment — flag changes and support actions write to {opsHosts.development} only.
                  </MwBannerText>
                  <MwBannerActions>
                    <LinkButton onClick={openAudit}>Audit log</LinkButton>
                  </MwBannerActions>
                </Banner>
              )}
              <OpsHeader
                label={label}
                subtitle={subtitle}
                activeSection={active}
                growthWindow={growthWindow}
                onChangeGrowthWindow={ops.handleChangeGrowthWindow}
                onRefresh={() => void ops.loadAll()}
              />
              <MwShellScrollPane viewportRef={section} aria-label={label}>
                <MwStack padding={4} className={stylex.props(styles.section).className}>
                  <OpsSectionBody
                    activeSection={active}
                    data={data}
                    loading={loading}
                    error={error}
                    defaultVoiceCap={defaultVoiceCap}
                    selected={target}
                    onNavigate={navigate}
                    onInspect={inspect}
                    onSetFlag={ops.handleSetFlag}
                    onResolveError={ops.handleResolveError}
                  />
                </MwStack>
              </MwShellScrollPane>
            </MwShellMain>
            {data && target && (
              <OpsInspector
                target={target}
                previousTarget={inspected.at(-2)}
                users={data.users}
                servers={data.servers}
                tenants={data.tenants}
                defaultVoiceCap={defaultVoiceCap}
                onBack={() => setInspected(inspected.slice(0, -1))}
                onClose={closeInspector}
                onJump={next => setInspected([...inspected, next])}
                onSetServerOverride={ops.handleSetServerOverride}
                onSupportAction={ops.handleSupportAction}
              />
            )}
          </MwShellCard>
        </MwShellRow>
      </MwShellSurface>
      {data && (
        <>
          <OpsPalette
            open={isPaletteOpen}
            onOpenChange={setPaletteOpen}
            data={data}
            onNavigate={navigate}
            onInspect={inspect}
            onOpenAudit={openAudit}
          />
          <OpsAuditLog open={isAuditOpen} onOpenChange={setAuditOpen} data={data} />
        </>
      )}
    </Shell>
  )
}

const styles = stylex.create({
  sidebar: { flexGrow: { default: 0, '@media (max-width: 48rem)': 1 } },
  /** It wraps beside the icon and the button, also while the inspector takes the room. */
  bannerText: { flexBasis: 0 },
  /** A wide table scrolls by itself, and widens nothing around it. */
  section: { contain: 'inline-size' },
})
