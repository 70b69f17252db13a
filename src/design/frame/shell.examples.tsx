import { useState } from 'react'
import { Button } from '../button/button.tsx'
import { MwIcon } from '../icons/icon.tsx'
import { sidebarContent } from '../sidebar/sidebar.examples.tsx'
import { MwSidebar, MwSidebarHeader } from '../sidebar/sidebar.tsx'
import { Text } from '../type/text.tsx'
import { MwPanelHeaderSearch } from './panel-header-search.tsx'
import {
  MwPanelHeaderActions,
  MwPanelHeaderExtras,
  MwPanelHeaderStatus,
  MwPanelHeaderSubtitle,
  MwPanelHeaderTitle,
  PanelHeader,
} from './panel-header.tsx'
import { MwShellHeader } from './shell-header.tsx'
import { MwShellAside, MwShellBar, MwShellCard, MwShellMain, MwShellRow } from './shell-panes.tsx'
import { MwShellScrollPane } from './shell-scroll.tsx'
import { MwShellSidebarPanel, MwShellSidebarToggle } from './shell-sidebar-panel.tsx'
import { MwShellSurface } from './shell-surface.tsx'
import { Shell } from './shell.tsx'
import { MwSplitViewHandle } from './split-handle.tsx'
import { MwSplitViewMain, MwSplitViewPane, SplitView } from './split-view.tsx'

const paragraphs = Array.from({ length: 40 }, (_, index) => (
  <Text as="p" key={index} style={{ paddingInline: 16 }}>
    Message {index + 1}
  </Text>
))

const header = (
  <PanelHeader>
    <MwPanelHeaderTitle icon="hash">general</MwPanelHeaderTitle>
    <MwPanelHeaderStatus>3 online</MwPanelHeaderStatus>
    <MwPanelHeaderSubtitle>Everything about the harbour and its ships</MwPanelHeaderSubtitle>
    <MwPanelHeaderActions>
      <MwPanelHeaderSearch label="Search in general">
        <input aria-label="Search" placeholder="Search" style={{ width: '100%' }} />
      </MwPanelHeaderSearch>
      <MwPanelHeaderExtras>
        <Button variant="ghost" size="icon-small" aria-label="Members">
          <MwIcon name="members" />
        </Button>
      </MwPanelHeaderExtras>
    </MwPanelHeaderActions>
  </PanelHeader>
)

function Frame() {
  const [width, setWidth] = useState(240)
  return (
    <Shell>
      <MwShellSurface tint="blue" grain>
        <MwShellRow>
          <MwShellSidebarPanel>
            <MwShellBar hiddenOnNarrow attached>
              <MwSidebar aria-label="Server" fluid>
                <MwSidebarHeader>Harbour</MwSidebarHeader>
                {sidebarContent}
              </MwSidebar>
            </MwShellBar>
          </MwShellSidebarPanel>
          <MwShellCard>
            <MwShellMain>
              <MwShellHeader>{header}</MwShellHeader>
              <MwShellScrollPane aria-label="Messages">{paragraphs}</MwShellScrollPane>
            </MwShellMain>
            <div data-pane-host="" style={{ position: 'relative', display: 'flex', flexShrink: 0, width }}>
              <MwShellAside aria-label="Members" hiddenOnNarrow>
                <div style={{ padding: 16 }}>
                  <MwShellSidebarToggle />
                </div>
              </MwShellAside>
              <MwSplitViewHandle
                label="Width of the members"
                edge="left"
                gap="0px"
                value={width}
                min={200}
                max={400}
                defaultValue={240}
                onResize={(size = 240) => setWidth(size)}
              />
            </div>
          </MwShellCard>
        </MwShellRow>
      </MwShellSurface>
    </Shell>
  )
}

export const examples = {
  frame: Frame,
  'a split view': (
    <div style={{ display: 'flex', height: 200 }}>
      <SplitView surface="window">
        <MwSplitViewPane>Pages</MwSplitViewPane>
        <MwSplitViewMain tabIndex={0}>
          <p>A page</p>
        </MwSplitViewMain>
      </SplitView>
    </div>
  ),
  'a split view in a pane': (
    <div style={{ display: 'flex', height: 200 }}>
      <SplitView surface="pane">
        <MwSplitViewPane>Pages</MwSplitViewPane>
        <MwSplitViewMain>A page</MwSplitViewMain>
      </SplitView>
    </div>
  ),
  'a header in a wide pane': header,
  'in a narrower one': <div style={{ width: 600 }}>{header}</div>,
  'in a narrow one': <div style={{ width: 360 }}>{header}</div>,
}
