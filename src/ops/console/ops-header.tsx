import { Button } from '#design/button/button.tsx'
import { MwSegmentedControlItem, SegmentedControl } from '#design/choices/segmented-control.tsx'
import {
  MwPanelHeaderActions,
  MwPanelHeaderSubtitle,
  MwPanelHeaderTitle,
  PanelHeader,
} from '#design/frame/panel-header.tsx'
import { MwShellHeader } from '#design/frame/shell-header.tsx'
import { MwShellSidebarToggle } from '#design/frame/shell-sidebar-panel.tsx'
import { MwIcon } from '#design/icons/icon.tsx'
import type { GrowthWindow } from './ops-data.ts'
import type { OpsSectionId } from './ops-sections.ts'

type OpsHeaderProps = {
  readonly label: string
  readonly subtitle: string
  readonly activeSection: OpsSectionId
  readonly growthWindow: GrowthWindow
  readonly onChangeGrowthWindow: (days: GrowthWindow) => void
  readonly onRefresh: () => void
}

const WINDOWS: readonly GrowthWindow[] = [7, 14, 30]

export const OpsHeader = (props: OpsHeaderProps) => (
  <MwShellHeader placement="flow">
    <PanelHeader>
      <MwShellSidebarToggle />
      <MwPanelHeaderTitle>{props.label}</MwPanelHeaderTitle>
      <MwPanelHeaderSubtitle>{props.subtitle}</MwPanelHeaderSubtitle>
      <MwPanelHeaderActions>
        {props.activeSection === 'growth' && (
          <SegmentedControl
            aria-label="Growth time window"
            value={String(props.growthWindow)}
            onValueChange={value => {
              const days = WINDOWS.find(window => String(window) === value)
              if (days) props.onChangeGrowthWindow(days)
            }}
          >
            {WINDOWS.map(days => (
              <MwSegmentedControlItem key={days} value={String(days)}>
                {days}d
              </MwSegmentedControlItem>
            ))}
          </SegmentedControl>
        )}
        <Button variant="ghost" size="icon-small" aria-label="Refresh telemetry" onClick={props.onRefresh}>
          <MwIcon name="rotate" />
        </Button>
      </MwPanelHeaderActions>
    </PanelHeader>
  </MwShellHeader>
)
