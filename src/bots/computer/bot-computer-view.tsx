import * as stylex from '@stylexjs/stylex'
import { type ReactNode, useState } from 'react'
import { IconButton } from '#design/button/icon-button.tsx'
import { MwPanelHeaderActions, MwPanelHeaderStatus, PanelHeader } from '#design/frame/panel-header.tsx'
import { MwIcon } from '#design/icons/icon.tsx'
import { MwDialogTitle } from '#design/overlays/dialog-parts.tsx'
import { OpenDialog } from '#design/overlays/dialog.tsx'
import { MwTabsList, MwTabsTab, Tabs } from '#design/tabs/tabs.tsx'
import { colorTokens, dimensionTokens, spaceTokens, strokeTokens } from '#design/tokens/tokens.stylex.ts'
import { TabsPanel } from '#kit/controls/tabs/tabs-parts.tsx'
import { CrtFrame } from './crt-frame.tsx'
import { type Preview, ServedAppView } from './served-app-view.tsx'
import { TerminalLog, type TerminalStep } from './terminal-log.tsx'
import type { ComputerFile, ReadText } from './use-computer-files.ts'
import { WorkspaceFiles } from './workspace-files.tsx'

type BotComputerViewProps = {
  readonly name: string
  readonly working: boolean
  /** Nothing while they are read. */
  readonly steps: readonly TerminalStep[] | undefined
  readonly previews: readonly Preview[]
  readonly files: readonly ComputerFile[] | undefined
  readonly onLoadFiles: () => void
  readonly onRead: (path: string) => Promise<ReadText>
  readonly onDownload: (path: string) => void
  readonly onClose: () => void
  readonly chat?: ReactNode
}

const CHAT = '[data-slot="bot-computer-chat"]'

/** What a bot runs, keeps and serves, as on the screen of its own computer. */
export function BotComputerView(props: BotComputerViewProps) {
  const { name, working, steps, previews, files, onLoadFiles, onRead, onDownload, onClose, chat } = props
  const [tab, setTab] = useState('terminal')
  const show = (next: unknown) => {
    setTab(String(next))
    if (next === 'files') onLoadFiles()
  }
  return (
    <OpenDialog
      onClose={onClose}
      size="full"
      showCloseButton={false}
      aria-description="What it runs, its files and its app. Watch only."
      initialFocus={chat ? `${CHAT} [contenteditable="true"], ${CHAT} textarea` : undefined}
    >
      <Tabs value={tab} onValueChange={show} flush {...stylex.props(styles.main)}>
        <PanelHeader {...stylex.props(styles.header)}>
          <MwDialogTitle {...stylex.props(styles.title)} title={`${name}'s computer`}>
            {`${name}'s computer`}
          </MwDialogTitle>
          <MwPanelHeaderStatus dot={working}>{working ? 'Working' : 'Idle'}</MwPanelHeaderStatus>
          <MwPanelHeaderActions>
            <MwTabsList aria-label="Computer view" size="small" followHover>
              <MwTabsTab value="terminal">
                <MwIcon name="terminal" size="small" />
                Terminal
              </MwTabsTab>
              <MwTabsTab value="files">
                <MwIcon name="folder" size="small" />
                Files
              </MwTabsTab>
              <MwTabsTab value="app">
                <MwIcon name="app" size="small" />
                App
              </MwTabsTab>
            </MwTabsList>
            {!chat && <IconButton icon="close" aria-label="Close" onClick={onClose} />}
          </MwPanelHeaderActions>
        </PanelHeader>
        <CrtFrame working={working}>
          <TabsPanel value="terminal" className={panel}>
            <TerminalLog steps={steps} working={working} />
          </TabsPanel>
          <TabsPanel value="files" className={panel}>
            <WorkspaceFiles files={files} onLoadFiles={onLoadFiles} onRead={onRead} onDownload={onDownload} />
          </TabsPanel>
          <TabsPanel value="app" className={panel}>
            <ServedAppView previews={previews} />
          </TabsPanel>
        </CrtFrame>
      </Tabs>
      {chat && (
        <aside data-slot="bot-computer-chat" aria-label={`Chat with ${name}`} {...stylex.props(styles.chat)}>
          {chat}
        </aside>
      )}
    </OpenDialog>
  )
}

const WIDE = '@media (min-width: 48rem)'

const styles = stylex.create({
  main: { display: 'flex', flexBasis: 0, flexDirection: 'column', flexGrow: 1, minHeight: 0, minWidth: 0 },
  header: { flexShrink: 0, minHeight: dimensionTokens.heightPaneHeader, paddingInline: spaceTokens.size4 },
  title: { minWidth: 0, overflowX: 'clip', textOverflow: 'ellipsis', whiteSpace: 'nowrap' },
  panel: {
    display: { default: 'flex', ':is([hidden])': 'none' },
    flexDirection: 'column',
    flexGrow: 1,
    minHeight: 0,
    outline: 'none',
  },
  chat: {
    borderBlockStartColor: colorTokens.borderDefault,
    borderBlockStartStyle: 'solid',
    borderBlockStartWidth: { default: strokeTokens.widthHairline, [WIDE]: 0 },
    borderInlineStartColor: colorTokens.borderDefault,
    borderInlineStartStyle: 'solid',
    borderInlineStartWidth: { default: 0, [WIDE]: strokeTokens.widthHairline },
    display: 'flex',
    flexBasis: { default: '45%', [WIDE]: 'min(24rem, 40%)' },
    flexDirection: 'column',
    flexShrink: 0,
    minHeight: 0,
    minWidth: 0,
  },
})
const { className: panel } = stylex.props(styles.panel)
