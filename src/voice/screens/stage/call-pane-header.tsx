import type { ComponentProps, ReactNode } from 'react'
import { IconButton } from '#design/button/icon-button.tsx'
import {
  MwPanelHeaderActions,
  MwPanelHeaderStatus,
  MwPanelHeaderTitle,
  PanelHeader,
} from '#design/frame/panel-header.tsx'
import { MwShellHeader } from '#design/frame/shell-header.tsx'
import { ButtonRoot } from '#kit/controls/button/button-root.tsx'
import { Tipped } from './voice-control-button.tsx'

type CallPaneHeaderProps = Omit<ComponentProps<typeof MwShellHeader>, 'title'> & {
  /** What stands first, such as the sidebar's toggle. */
  readonly leading?: ReactNode
  readonly title: string
  readonly dm?: boolean
  readonly status?: string
  readonly actions?: ReactNode
  /** Names the button that closes the pane; without it there is none. */
  readonly closeLabel?: string
  readonly onClose?: () => void
  /** Makes the title lead back to the call. */
  readonly onOpen?: () => void
}

export function CallPaneHeader(props: CallPaneHeaderProps) {
  const { leading, title, dm = false, status, actions, closeLabel, onClose, onOpen, ...rest } = props
  const back = onOpen && <ButtonRoot aria-label={`Back to the call ${dm ? 'with' : 'in'} ${title}`} onClick={onOpen} />
  return (
    <MwShellHeader placement="flow" {...rest} data-slot="pane-header">
      <PanelHeader>
        {leading}
        <MwPanelHeaderTitle icon={dm ? 'mention' : 'speaker'} render={back}>
          {title}
        </MwPanelHeaderTitle>
        {status && <MwPanelHeaderStatus dot={false}>{status}</MwPanelHeaderStatus>}
        <MwPanelHeaderActions>
          {actions}
          {closeLabel && (
            <Tipped tip={closeLabel}>
              <IconButton icon="close" size="icon" aria-label={closeLabel} onClick={onClose} />
            </Tipped>
          )}
        </MwPanelHeaderActions>
      </PanelHeader>
    </MwShellHeader>
  )
}
