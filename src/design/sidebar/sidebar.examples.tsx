import { useState } from 'react'
import { MwIcon } from '../icons/icon.tsx'
import { UnreadDot } from '../indicators/unread-dot.tsx'
import { MwRow } from '../layout/stacks.tsx'
import { MwSidebarCover } from './sidebar-cover.tsx'
import { MwSidebarMenuChildren } from './sidebar-menu-children.tsx'
import { MwSidebarMenuItem } from './sidebar-menu-item.tsx'
import {
  MwSidebarMenu,
  MwSidebarMenuBadge,
  MwSidebarMenuButton,
  MwSidebarMenuDescription,
  MwSidebarMenuLink,
  MwSidebarMenuNote,
  MwSidebarMenuText,
} from './sidebar-menu.tsx'
import {
  MwSidebar,
  MwSidebarFooter,
  MwSidebarGroup,
  MwSidebarGroupLabel,
  MwSidebarHeader,
  MwSidebarNav,
} from './sidebar.tsx'

const PICTURE = `data:image/svg+xml,${encodeURIComponent(
  "<svg xmlns='http://www.w3.org/2000/svg' viewBox='0 0 4 2'><path fill='teal' d='M0 0h4v2H0z'/><circle cx='3' cy='1' r='.6' fill='gold'/></svg>",
)}`

export const sidebarContent = (
  <>
    <MwSidebarNav aria-label="Channels">
      <MwSidebarMenu>
        <MwSidebarMenuItem>
          <MwSidebarMenuLink href="#general" isActive>
            <MwIcon name="hash" /> general
          </MwSidebarMenuLink>
          <MwSidebarMenuChildren>
            <MwSidebarMenuLink href="#one">
              <MwIcon name="thread" /> Release notes
            </MwSidebarMenuLink>
            <MwSidebarMenuLink href="#two">
              <MwIcon name="thread" /> Who tests it?
            </MwSidebarMenuLink>
          </MwSidebarMenuChildren>
        </MwSidebarMenuItem>
        <MwSidebarMenuItem>
          <MwSidebarMenuLink href="#design" unread>
            <MwIcon name="hash" /> design <UnreadDot />
          </MwSidebarMenuLink>
        </MwSidebarMenuItem>
        <MwSidebarMenuItem>
          <MwSidebarMenuLink href="#support">
            <MwIcon name="hash" /> support
            <MwSidebarMenuBadge>3</MwSidebarMenuBadge>
          </MwSidebarMenuLink>
        </MwSidebarMenuItem>
        <MwSidebarMenuItem>
          <MwSidebarMenuLink href="#muted" muted data-preview="muted">
            <MwIcon name="hash" /> muted
          </MwSidebarMenuLink>
        </MwSidebarMenuItem>
      </MwSidebarMenu>
      <MwSidebarGroup>
        <MwSidebarGroupLabel>Working now</MwSidebarGroupLabel>
        <MwSidebarMenu>
          <MwSidebarMenuItem>
            <MwSidebarMenuButton>
              <MwIcon name="bot" />
              <MwSidebarMenuText>
                Scout
                <MwSidebarMenuDescription>Reads the logs</MwSidebarMenuDescription>
              </MwSidebarMenuText>
              <MwSidebarMenuBadge variant="neutral">12</MwSidebarMenuBadge>
            </MwSidebarMenuButton>
          </MwSidebarMenuItem>
          <MwSidebarMenuNote>Nobody else</MwSidebarMenuNote>
        </MwSidebarMenu>
      </MwSidebarGroup>
    </MwSidebarNav>
    <MwSidebarFooter>Mara</MwSidebarFooter>
  </>
)

function Leaving() {
  const [names, setNames] = useState(['First', 'Second', 'Third'])
  const [leaving, setLeaving] = useState<string>()
  return (
    <MwSidebarMenu>
      {names.map(name => (
        <MwSidebarMenuItem
          key={name}
          leaving={name === leaving}
          onLeaveComplete={() => setNames(names.filter(other => other !== name))}
        >
          <MwSidebarMenuButton onClick={() => setLeaving(name)}>{name}: press to remove</MwSidebarMenuButton>
        </MwSidebarMenuItem>
      ))}
    </MwSidebarMenu>
  )
}

export const examples = {
  'with a header, and with a cover': (
    <MwRow align="start" style={{ height: 520 }} wrap={false} gap={6}>
      <MwSidebar aria-label="Server">
        <MwSidebarHeader>Harbour</MwSidebarHeader>
        {sidebarContent}
      </MwSidebar>
      <MwSidebar aria-label="Server with a cover">
        <MwSidebarHeader>
          <MwSidebarCover src={PICTURE} />
          Harbour
        </MwSidebarHeader>
        {sidebarContent}
      </MwSidebar>
    </MwRow>
  ),
  'items that leave': Leaving,
}
