import { IconButton } from '#design/button/icon-button.tsx'
import {
  MwPanelHeaderActions,
  MwPanelHeaderSubtitle,
  MwPanelHeaderTitle,
  PanelHeader,
} from '#design/frame/panel-header.tsx'
import { MwShellHeader } from '#design/frame/shell-header.tsx'
import { MwShellSidebarToggle } from '#design/frame/shell-sidebar-panel.tsx'
import type { GrowthWindow } from './ops-data.ts'
import { FilterControl } from '../parts/filter-control.tsx'
import type { OpsSectionId } from './ops-sections.ts'

type OpsHeaderProps = {
  readonly label: string
  readonly subtitle: string
  readonly activeSection: OpsSectionId
  readonly growthWindow: GrowthWindow
  readonly onChangeGrowthWindow: (days: GrowthWindow) => void
  readonly onRefresh: () => void
}

const DAYS = { '7d': 7, '14d': 14, '30d': 30 } as const
const WINDOWS = [
  ['7d', '7d'],
  ['14d', '14d'],
  ['30d', '30d'],
] as const

export const OpsHeader = (props: OpsHeaderProps) => (
  <MwShellHeader placement="flow">
    <PanelHeader>
      <MwShellSidebarToggle />
      <MwPanelHeaderTitle>{props.label}</MwPanelHeaderTitle>
      <MwPanelHeaderSubtitle>{props.subtitle}</MwPanelHeaderSubtitle>
      <MwPanelHeaderActions>
        {props.activeSection === 'growth' && (
          <FilterControl
            label="Growth time window"
            value={`${props.growthWindow}d`}
            items={WINDOWS}
            onChange={chosen => props.onChangeGrowthWindow(DAYS[chosen])}
          />
        )}
        <IconButton icon="rotate" aria-label="Refresh telemetry" onClick={props.onRefresh} />
      </MwPanelHeaderActions>
    </PanelHeader>
  </MwShellHeader>
)
