import { IconButton } from '#design/button/icon-button.tsx'
import { MwMenuContent, MwMenuItem, MwMenuSeparator } from '#design/menus/menu.tsx'
import { MenuTrigger } from '#kit/menus/menu/menu-parts.tsx'
import { MenuRoot } from '#kit/menus/menu/menu-root.tsx'
import type { ConnectorRowProps } from './connector-row.tsx'

/** What else can be done with a connector. */
export function ConnectorRowMenu({ row, actions, disabled, fixed, canSignOut }: ConnectorRowProps) {
  const { name, protocol, status, signedIn } = row
  const isAgent = protocol === 'a2a'
  const mayConnect = !isAgent && !disabled
  return (
    <MenuRoot>
      <MenuTrigger render={<IconButton icon="more" aria-label={`More for ${name}`} title="More" />} />
      <MwMenuContent align="end">
        <MwMenuItem onSelect={() => void actions.check(name)}>{isAgent ? 'Refresh' : 'Check again'}</MwMenuItem>
        {mayConnect && status !== 'needs_sign_in' && (
          <MwMenuItem onSelect={() => void actions.connect(name)}>Sign in again</MwMenuItem>
        )}
        {mayConnect && signedIn && canSignOut && (
          <MwMenuItem
            onSelect={() => void actions.disconnect(name)}
            data-agent-confirm={`Signs ${name} out. Bots lose its tools until someone connects it again.`}
          >
            Disconnect
          </MwMenuItem>
        )}
        {!disabled && !fixed && (
          <>
            <MwMenuSeparator />
            <MwMenuItem
              destructive
              onSelect={() => void actions.remove(name)}
              data-agent-confirm={`Removes ${name} and its sign-in from this server.`}
            >
              Remove
            </MwMenuItem>
          </>
        )}
      </MwMenuContent>
    </MenuRoot>
  )
}
