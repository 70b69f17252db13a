import * as stylex from '@stylexjs/stylex'
import { type ReactNode, Suspense } from 'react'
import { IconButton } from '#design/button/icon-button.tsx'
import { MwRow } from '#design/layout/stacks.tsx'
import { MwSidebarMenuButton } from '#design/sidebar/sidebar-menu.tsx'
import type { AvatarMember } from '#src/people/avatars/avatar-member.ts'
import { MemberIdentity } from '#src/people/avatars/member-identity.tsx'
import { useWindowChrome } from '../frame/window-chrome.ts'
import { AccountMenu } from '../place-menus/late-menus.ts'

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
  const button = (
    <MwSidebarMenuButton
      aria-label={me.name ? `Your account menu, ${me.name}` : 'Your account menu'}
      aria-description={status}
      disabled={!menu}
      {...stylex.props(styles.person)}
    >
      <span aria-hidden="true" {...stylex.props(styles.look)}>
        <MemberIdentity member={me} note={status} />
      </span>
    </MwSidebarMenuButton>
  )
  return (
    <MwRow gap={1} wrap={false}>
      <Suspense fallback={button}>{menu ? <AccountMenu button={button}>{menu}</AccountMenu> : button}</Suspense>
      {children}
      {!separateTitleBar && (
        <IconButton
          icon="settings"
          size="icon"
          tone="muted"
          aria-label="Settings"
          title="Settings"
          onClick={onSettings}
        />
      )}
    </MwRow>
  )
}

const styles = stylex.create({ look: { display: 'contents' }, person: { flexBasis: 0, flexGrow: 1, minWidth: 0 } })
