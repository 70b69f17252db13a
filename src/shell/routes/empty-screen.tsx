import type { ComponentType } from 'react'
import { MwPanelHeaderTitle, PanelHeader } from '#design/frame/panel-header.tsx'
import { MwShellHeader } from '#design/frame/shell-header.tsx'
import type { HeaderSlots } from '../workspace/workspace-state.ts'

/** The frame of a screen that isn't there yet; without a title nothing at all. */
export function emptyScreen<Props extends object = object>(title?: string) {
  const Empty: ComponentType<Props & HeaderSlots> = ({ leading, trailing }) =>
    title === undefined ? null : (
      <MwShellHeader placement="flow">
        <PanelHeader>
          {leading}
          <MwPanelHeaderTitle>{title}</MwPanelHeaderTitle>
          {trailing}
        </PanelHeader>
      </MwShellHeader>
    )
  const Screen: ComponentType<Props> = Empty
  return Object.assign(Screen, { preload: async () => {} })
}
