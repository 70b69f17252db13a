import * as stylex from '@stylexjs/stylex'
import type { ReactNode } from 'react'
import { Button } from '#design/button/button.tsx'
import { MwIcon } from '#design/icons/icon.tsx'
import { MwRow } from '#design/layout/stacks.tsx'
import { MwSidebarMenuButton } from '#design/sidebar/sidebar-menu.tsx'
import { MenuTrigger } from '#kit/menus/menu/menu-parts.tsx'
import { MenuRoot } from '#kit/menus/menu/menu-root.tsx'
import type { AvatarMember } from '#src/people/avatars/avatar-member.ts'
import { MemberIdentity } from '#src/people/avatars/member-identity.tsx'
import { useWindowChrome } from '../frame/window-chrome.ts'

type AccountBarProps = {
  readonly me: AvatarMember
  readonly status: string
  /** The content of the menu that it opens. */
  readonly menu?: ReactNode
  /** Further buttons. */
  readonly children?: ReactNode
}

/** The signed-in person, at the foot of the sidebar. */
export function AccountBar({ me, status, menu, children }: AccountBarProps) {
  const { separateTitleBar, onSettings } = useWindowChrome()
  return (
    <MwRow gap={1} wrap={false}>
      <MenuRoot>
        <MenuTrigger
          aria-label={me.name ? `Your account menu, ${me.name}` : 'Your account menu'}
          disabled={!menu}
          render={<MwSidebarMenuButton className={person} />}
        >
          <MemberIdentity member={me} note={status} />
        </MenuTrigger>
        {menu}
      </MenuRoot>
      {children}
      {!separateTitleBar && (
        <Button variant="ghost" size="icon" tone="muted" aria-label="Settings" title="Settings" onClick={onSettings}>
          <MwIcon name="settings" />
        </Button>
      )}
    </MwRow>
  )
}

const styles = stylex.create({ person: { flexBasis: 0, flexGrow: 1, minWidth: 0 } })
const { className: person } = stylex.props(styles.person)
