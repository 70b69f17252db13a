import * as stylex from '@stylexjs/stylex'
import type { ReactNode } from 'react'
import { MwMenuContent, MwMenuItem, MwMenuSeparator } from '#design/menus/menu.tsx'
import { KeyboardKey } from '#design/type/keyboard-key.tsx'
import { MenuRoot } from '#kit/menus/menu/menu-root.tsx'
import { MenuTitle } from './menu-title.tsx'

type ServerMenuProps = {
  readonly name: string
  /** The ways to other servers. */
  readonly navigation?: ReactNode
  readonly owner: boolean
  readonly admin: boolean
  readonly notifyItems?: ReactNode
  /** For who may invite. */
  readonly onInvite?: () => void
  readonly onCreateChannel: () => void
  readonly onCreateCategory: () => void
  readonly onPeople: () => void
  readonly onSettings: () => void
  readonly settingsShortcut?: string
  readonly onLeave: () => void
  readonly defaultOpen?: boolean
}

/** The menu under a server's name. */
export function ServerMenu(props: ServerMenuProps) {
  const { name, navigation, owner, notifyItems, settingsShortcut, defaultOpen, onInvite, onLeave } = props
  const manages = owner || props.admin
  return (
    <MenuRoot defaultOpen={defaultOpen}>
      <MenuTitle>{name}</MenuTitle>
      <MwMenuContent align="start">
        {navigation}
        {navigation && <MwMenuSeparator />}
        {onInvite && <MwMenuItem onSelect={onInvite}>Invite people</MwMenuItem>}
        {manages && <MwMenuItem onSelect={props.onCreateChannel}>Create channel</MwMenuItem>}
        {manages && <MwMenuItem onSelect={props.onCreateCategory}>Create category</MwMenuItem>}
        {notifyItems && <MwMenuSeparator />}
        {notifyItems}
        <MwMenuSeparator />
        {manages ? (
          <MwMenuItem onSelect={props.onSettings}>
            Server settings
            {settingsShortcut && (
              <KeyboardKey variant="plain" {...stylex.props(styles.atEnd)}>
                {settingsShortcut}
              </KeyboardKey>
            )}
          </MwMenuItem>
        ) : (
          <MwMenuItem onSelect={props.onPeople}>People and bots</MwMenuItem>
        )}
        {!owner && (
          <MwMenuItem destructive data-agent-confirm={`Leaves ${name}`} onSelect={onLeave}>
            Leave server
          </MwMenuItem>
        )}
      </MwMenuContent>
    </MenuRoot>
  )
}

const styles = stylex.create({ atEnd: { marginInlineStart: 'auto' } })
