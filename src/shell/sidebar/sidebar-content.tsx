import * as stylex from '@stylexjs/stylex'
import type { ReactNode } from 'react'
import { Button } from '#design/button/button.tsx'
import {
  MwShellScrollArea,
  MwShellScrollbar,
  MwShellScrollThumb,
  MwShellScrollViewport,
} from '#design/frame/shell-scroll.tsx'
import { MwIcon } from '#design/icons/icon.tsx'
import { MwStack } from '#design/layout/stacks.tsx'
import { MwSidebar, MwSidebarNav } from '#design/sidebar/sidebar.tsx'
import { spaceTokens } from '#design/tokens/tokens.stylex.ts'
import { useMediaQuery } from '#src/backend/backend.ts'
import { usePreferences } from '#src/host/preferences/preferences.ts'
import type { AvatarMember } from '#src/people/avatars/avatar-member.ts'
import { useWindowChrome } from '../frame/window-chrome.ts'
import { ChannelList, type ChannelListProps } from '../place/channel-list.tsx'
import type { ChannelRow } from '../place/channel-row.ts'
import { AccountBar } from './account-bar.tsx'
import { BuiltInPages, type BuiltInPagesProps } from './built-in-pages.tsx'
import { foldedSections, foldSection } from './folded-sections.ts'
import { SidebarHeader, type SidebarHeaderProps } from './sidebar-header.tsx'

/** Here the places need the room: what else stands below them scrolls along. */
const LOW = '(max-height: 44rem)'

/** Ends the dialog that the sidebar is in where the window is narrow. */
type Close = () => void

export type SidebarContentProps = SidebarHeaderProps &
  Pick<BuiltInPagesProps, 'changes' | 'health' | 'devTools'> &
  Pick<ChannelListProps, 'onReorder' | 'onCreateProject' | 'onCreateChannel' | 'sections' | 'cards'> & {
    readonly me: AvatarMember
    /** Under the name. */
    readonly status?: string
    /** The content of the menu that the person's name opens. */
    readonly userMenu?: ReactNode
    readonly channels?: readonly ChannelRow[]
    /** The open channel or page of the server. */
    readonly channelId?: string
    readonly onChannel: (id: string) => void
    readonly onPreloadChannel: (id: string) => void
    /** What stands in the place of the channels. */
    readonly sidebar?: (close: Close) => ReactNode
    readonly voicePanel?: ReactNode
    readonly inbox?: (close: Close) => ReactNode
    /** The layout is the person's own, and is kept. While they follow somebody it isn't. */
    readonly lasts: boolean
  }

type PlaceProps = { readonly inWindow: boolean; readonly onClose: Close }

/** All that the sidebar shows, beside the screen or in a dialog. */
export function SidebarContent(props: SidebarContentProps & PlaceProps) {
  const { me, status = 'Online', userMenu, sidebar, voicePanel, inbox, onClose } = props
  const { changes, health, devTools, channelId, onPreloadChannel } = props
  const select = (id: string) => {
    if (id) props.onChannel(id)
    onClose()
  }
  const hasPages = devTools !== undefined || (!sidebar && (changes !== undefined || health !== undefined))
  const isLow = useMediaQuery(LOW)
  const pages = hasPages && (
    <BuiltInPages
      {...(!sidebar && { changes, health })}
      devTools={
        devTools && {
          ...devTools,
          onOpen() {
            devTools.onOpen()
            onClose()
          },
        }
      }
      activeId={channelId}
      onSelect={select}
      onPreload={onPreloadChannel}
    />
  )
  return (
    <MwSidebar aria-label="Places" fluid>
      <SidebarHeader {...props} />
      <MwShellScrollArea {...stylex.props(styles.scroller)}>
        <MwShellScrollViewport {...stylex.props(styles.viewport)}>
          <MwSidebarNav aria-label="Conversations" {...stylex.props(styles.conversations)}>
            {sidebar ? sidebar(onClose) : <Channels {...props} onSelect={select} />}
          </MwSidebarNav>
          {isLow && pages && <div {...stylex.props(styles.pages)}>{pages}</div>}
        </MwShellScrollViewport>
        <MwShellScrollbar>
          <MwShellScrollThumb />
        </MwShellScrollbar>
      </MwShellScrollArea>
      <MwStack gap={2} padding={4} data-slot="sidebar-footer" {...stylex.props(styles.foot)}>
        {!isLow && pages}
        {voicePanel}
        <UpdateEntry />
        <AccountBar me={me} status={status} menu={userMenu}>
          {inbox?.(onClose)}
        </AccountBar>
      </MwStack>
    </MwSidebar>
  )
}

function Channels(props: SidebarContentProps & { readonly onSelect: (id: string) => void }) {
  const { serverId = '', channels = [], channelId, lasts, onSelect, onPreloadChannel } = props
  const { foldedCategories } = usePreferences()
  return (
    <ChannelList
      channels={channels}
      activeId={channelId}
      onSelect={onSelect}
      onPreload={onPreloadChannel}
      folded={foldedSections(foldedCategories, serverId)}
      onFold={(key, isFolded) => foldSection(serverId, key, isFolded, lasts)}
      onReorder={props.onReorder}
      onCreateProject={props.onCreateProject}
      onCreateChannel={props.onCreateChannel}
      sections={props.sections}
      cards={props.cards}
    />
  )
}

/** Where the window has no title bar to say it. */
function UpdateEntry() {
  const { separateTitleBar, update, onUpdate } = useWindowChrome()
  if (separateTitleBar || update === null) return null
  return (
    <Button variant="secondary" aria-label={`Restart to update to harborloom ${update}`} onClick={onUpdate}>
      <MwIcon name="download" />
      Restart to update
    </Button>
  )
}

const styles = stylex.create({
  scroller: {
    flexBasis: 0,
    flexGrow: 1,
    // The last rows fade before they reach what stands below.
    maskImage: `linear-gradient(to top, transparent, black ${spaceTokens.size4})`,
    minHeight: 0,
  },
  // What is scrolled into view stands clear of that.
  viewport: { scrollPaddingBlockEnd: spaceTokens.size4 },
  // The scroll area around it scrolls.
  conversations: { overflowY: 'visible' },
  pages: { paddingBlockEnd: spaceTokens.size4, paddingInline: spaceTokens.size4 },
  foot: { flexShrink: 0, paddingBlockStart: 0 },
})
