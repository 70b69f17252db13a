import * as stylex from '@stylexjs/stylex'
import { useState } from 'react'
import { UnreadDot } from '#design/indicators/unread-dot.tsx'
import { dimensionTokens } from '#design/tokens/tokens.stylex.ts'
import { useInboxSignal } from '#src/places/unread/use-inbox-signal.ts'
import { PanelPopover } from '../side-panels/panel-popover.tsx'
import { InboxPanel } from './inbox-panel.tsx'
import type { InboxTarget } from './inbox-rows.ts'
import type { InboxTab } from './inbox-tabs.tsx'

type PopoverProps = {
  readonly open: boolean
  readonly onOpenChange: (open: boolean) => void
  readonly onOpen: (target: InboxTarget) => void
}

/** The sidebar's button for the inbox. Its dot says that there is something new. */
export function InboxPopover({ open, onOpenChange, onOpen }: PopoverProps) {
  const [tab, setTab] = useState<InboxTab>('mentions')
  const news = newsText(useInboxSignal())
  const close = () => onOpenChange(false)
  return (
    <PanelPopover
      icon="inbox"
      label="Inbox"
      side="top"
      align="start"
      {...stylex.props(styles.popup)}
      initialFocus="[role=tab][aria-selected=true]"
      open={open}
      onOpenChange={onOpenChange}
      indicator={news && <UnreadDot tone="mention" placement="corner" label={news} />}
    >
      <InboxPanel
        tab={tab}
        onTabChange={setTab}
        onClose={close}
        onOpen={target => {
          onOpen(target)
          close()
        }}
      />
    </PanelPopover>
  )
}

function newsText({ mentioned, attention }: ReturnType<typeof useInboxSignal>): string | undefined {
  if (attention) return mentioned ? 'New project attention and unread mentions' : 'New project attention'
  return mentioned ? 'You were mentioned' : undefined
}

const styles = stylex.create({
  // It stands on its button, so with every other height its tabs would move.
  popup: { height: `min(${dimensionTokens.heightPopupMaximum}, 80dvh)` },
})
