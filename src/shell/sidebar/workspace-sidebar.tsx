import * as stylex from '@stylexjs/stylex'
import { type ReactNode, Suspense, useMemo, useRef, useState } from 'react'
import { MwShellAside, MwShellCard, MwShellMain, MwShellRow } from '#design/frame/shell-panes.tsx'
import { MwShellSidebarPanel } from '#design/frame/shell-sidebar-panel.tsx'
import { MwShellSurface } from '#design/frame/shell-surface.tsx'
import { Shell } from '#design/frame/shell.tsx'
import { colorTokens } from '#design/tokens/tokens.stylex.ts'
import { useMediaQuery } from '#src/backend/backend.ts'
import { patchPreferences, savePreferences, usePreferences } from '#src/host/preferences/preferences.ts'
import { useSteady } from '#src/lib/use-steady.ts'
import { useStore } from '#src/lib/use-store.ts'
import { useWindowChrome } from '../frame/window-chrome.ts'
import { MembersList } from '../people/late-people.ts'
import type { PeopleProps } from '../people/people-props.ts'
import { lateScreen } from '#design/states/late-screen.tsx'
import { setNavigationOpen, useNavigationOpen } from '../workspace/panes.ts'
import { COMPACT, isResizing } from '../workspace/panel-widths.ts'
import type { HeaderSlots } from '../workspace/workspace-state.ts'
import { BannerArea } from './banner-area.tsx'
import { FrameContext } from './frame-context.ts'
import { PresenceArea } from './presence-area.tsx'
import { LeadingParts, TrailingParts } from './header-parts.tsx'
import { ResizablePanel } from './resizable-panel.tsx'
import { SidebarContent, type SidebarContentProps } from './sidebar-content.tsx'

const SidebarDialog = lateScreen(async () => (await import('./sidebar-dialog.tsx')).SidebarDialog)

/** There is no room for a sidebar beside the screen. */
const NARROW = '(max-width: 48rem)'

export type WorkspaceSidebarProps = SidebarContentProps & {
  readonly people: PeopleProps
  /** The open channel is a project's. */
  readonly project: boolean
  readonly inboxMention?: { readonly mentioned: boolean; readonly attention: boolean }
  /** What stands beside the screen. */
  readonly aside?: ReactNode
  /** Above the screen. */
  readonly banner?: ReactNode
  /** The rooms in which people see each other's pointers. */
  readonly presence?: { readonly main?: string; readonly aside?: string }
  /** Draws the screen, with these parts in its header. */
  readonly children: (slots: HeaderSlots) => ReactNode
}

/** The frame of the workspace: its sidebar, the screen, and what stands beside that. */
export function WorkspaceSidebar(props: WorkspaceSidebarProps) {
  const { me, serverId, channelId, channels, people, project, inboxMention, lasts } = props
  const { aside, banner, presence, children } = props
  const isNarrow = useMediaQuery(NARROW)
  const isCompact = useMediaQuery(COMPACT)
  const isDragged = useStore(isResizing)
  const isOpen = useNavigationOpen()
  const { glass, separateTitleBar, trafficLights } = useWindowChrome()
  const { showMembers } = usePreferences()
  const sidePane = useRef<HTMLDivElement>(null)

  // The dialog belongs to the place where it was opened.
  const place = `${serverId}/${channelId}`
  const [openAt, setOpenAt] = useState<string>()
  if (openAt !== undefined && openAt !== place) setOpenAt(undefined)
  const close = () => setOpenAt(undefined)
  const { onShowMembers, openSidebar } = useSteady({
    onShowMembers: (show: boolean) => (lasts ? savePreferences : patchPreferences)({ showMembers: show }),
    openSidebar: () => setOpenAt(place),
  })
  const isCalled = inboxMention !== undefined && (inboxMention.mentioned || inboxMention.attention)
  const frameParts = useMemo(
    () => ({ people, project, isNarrow, openSidebar, isCalled, showsMembers: showMembers, onShowMembers }),
    [people, project, isNarrow, openSidebar, isCalled, showMembers, onShowMembers],
  )

  const channel = channels?.find(({ id }) => id === channelId)
  const hasRail = channel !== undefined && !channel.bot_project && !isCompact
  const isCovered = aside !== undefined && isCompact

  const hasLeading = isNarrow || !isOpen || !separateTitleBar
  const hasTrailing = project || hasRail
  // They stay the same elements, so that a screen isn't drawn again when only they change.
  const slots = useMemo(
    () => ({ leading: hasLeading && <LeadingParts />, trailing: hasTrailing && <TrailingParts /> }),
    [hasLeading, hasTrailing],
  )
  const sidebar = <SidebarContent {...props} inWindow={!isNarrow} onClose={close} />

  return (
    <FrameContext value={frameParts}>
      <Shell
        embedded
        solid={!glass}
        sidebarOpen={isOpen}
        onSidebarOpenChange={setNavigationOpen}
        aria-label="Workspace sidebar"
        data-resizing={isDragged ? '' : undefined}
        data-window-top=""
        {...stylex.props(styles.frame)}
      >
        <MwShellSurface flush>
          <MwShellRow>
            {isNarrow ? (
              <Suspense>
                <SidebarDialog open={openAt === place} onClose={close}>
                  {sidebar}
                </SidebarDialog>
              </Suspense>
            ) : (
              <MwShellSidebarPanel>
                <ResizablePanel
                  name="navigation"
                  handle="Resize the sidebar"
                  lasts={lasts}
                  onCollapse={() => setNavigationOpen(false)}
                >
                  {sidebar}
                </ResizablePanel>
              </MwShellSidebarPanel>
            )}
            <MwShellCard {...stylex.props(trafficLights && (isNarrow || !isOpen) && styles.corner)}>
              <MwShellMain inert={isCovered}>
                <BannerArea>{banner}</BannerArea>
                <PresenceArea room={isCovered ? undefined : presence?.main} userId={me.id} exclude={sidePane}>
                  {children(slots)}
                </PresenceArea>
              </MwShellMain>
              {aside !== undefined &&
                (isCompact ? (
                  <MwShellAside aria-label="Side panel" {...stylex.props(styles.cover)}>
                    <PresenceArea room={presence?.aside} userId={me.id}>
                      {aside}
                    </PresenceArea>
                  </MwShellAside>
                ) : (
                  <ResizablePanel name="side" handle="Resize the side panel" lasts={lasts} ref={sidePane}>
                    <MwShellAside aria-label="Side panel">
                      <PresenceArea room={presence?.aside} userId={me.id}>
                        {aside}
                      </PresenceArea>
                    </MwShellAside>
                  </ResizablePanel>
                ))}
              {hasRail && showMembers && people.members.length > 0 && (
                <ResizablePanel
                  name="members"
                  label="Members and bots"
                  handle="Resize the member list"
                  lasts={lasts}
                  onCollapse={() => onShowMembers(false)}
                >
                  <Suspense fallback={null}>
                    <MembersList {...people} />
                  </Suspense>
                </ResizablePanel>
              )}
            </MwShellCard>
          </MwShellRow>
        </MwShellSurface>
      </Shell>
    </FrameContext>
  )
}

const styles = stylex.create({
  frame: { height: 'var(--app-height, 100%)' },
  /** It has the window's buttons where the sidebar has them otherwise. A pane beside or below another takes this back. */
  corner: { '--window-buttons': '4.75rem' },
  cover: {
    backgroundColor: colorTokens.backgroundContent,
    borderInlineStartWidth: 0,
    inset: 0,
    position: 'absolute',
    width: '100%',
  },
})
