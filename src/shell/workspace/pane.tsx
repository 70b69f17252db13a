import type { ReactNode } from 'react'
import { MwPanelHeaderActions, PanelHeader } from '#design/frame/panel-header.tsx'
import { MwShellHeader } from '#design/frame/shell-header.tsx'
import { useWorkspace } from './workspace-state.ts'

/** A screen's header with the sidebar's buttons at its ends. */
export function PaneHeader({ children }: { readonly children?: ReactNode }) {
  const { leading, trailing } = useWorkspace()?.slots ?? {}
  if (!leading && !trailing && !children) return null
  return (
    <MwShellHeader placement="flow" data-slot="pane-header">
      <PanelHeader>
        {leading}
        {children}
        {trailing && <MwPanelHeaderActions>{trailing}</MwPanelHeaderActions>}
      </PanelHeader>
    </MwShellHeader>
  )
}
