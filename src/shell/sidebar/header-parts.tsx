import { Suspense, use } from 'react'
import { Button } from '#design/button/button.tsx'
import { IconButton } from '#design/button/icon-button.tsx'
import { Toggle } from '#design/choices/toggle.tsx'
import { MwShellSidebarToggle } from '#design/frame/shell-sidebar-panel.tsx'
import { type IconName, MwIcon } from '#design/icons/icon.tsx'
import { UnreadDot } from '#design/indicators/unread-dot.tsx'
import { openChannelListText } from '#src/conversation/composer/composer-texts.ts'
import { useWindowChrome } from '../frame/window-chrome.ts'
import { ProjectPeople } from '../people/late-people.ts'
import { useNavigationOpen } from '../workspace/panes.ts'
import { FrameContext } from './frame-context.ts'

/** The start of each screen's header: the ways to other places. */
export function LeadingParts() {
  const frame = use(FrameContext)
  const isOpen = useNavigationOpen()
  const { separateTitleBar, canGoBack, canGoForward, onBack, onForward } = useWindowChrome()
  if (!frame) return null
  if (frame.isNarrow) {
    return (
      <Button
        variant="ghost"
        size="icon"
        aria-label={frame.isCalled ? `${openChannelListText}, you were mentioned` : openChannelListText}
        title={openChannelListText}
        onClick={frame.openSidebar}
      >
        <MwIcon name="sidebar" />
        {frame.isCalled && <UnreadDot tone="mention" placement="corner" label={null} />}
      </Button>
    )
  }
  return (
    <>
      {!isOpen && <MwShellSidebarToggle aria-label="Show the sidebar" />}
      {!separateTitleBar && (
        <>
          <HistoryButton label="Back" icon="back" disabled={!canGoBack} onClick={onBack} />
          <HistoryButton label="Forward" icon="chevron" disabled={!canGoForward} onClick={onForward} />
        </>
      )}
    </>
  )
}

type HistoryButtonProps = {
  readonly label: string
  readonly icon: IconName
  readonly disabled: boolean
  readonly onClick: () => void
}

const HistoryButton = ({ label, icon, ...rest }: HistoryButtonProps) => (
  <IconButton icon={icon} size="icon" tone="muted" aria-label={label} title={label} {...rest} />
)

/** The end of the header: who is here. */
export function TrailingParts() {
  const frame = use(FrameContext)
  if (!frame) return null
  const { people, project, isNarrow, showsMembers, onShowMembers } = frame
  if (project) {
    return (
      <Suspense fallback={null}>
        <ProjectPeople {...people} faces={isNarrow ? 2 : 5} />
      </Suspense>
    )
  }
  return (
    <Toggle pressed={showsMembers} onPressedChange={onShowMembers} aria-label="Members" title="Members">
      <MwIcon name="members" />
    </Toggle>
  )
}
