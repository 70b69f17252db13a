import { useContext, useState } from 'react'
import { MwIcon } from '#design/icons/icon.tsx'
import { MwStack } from '#design/layout/stacks.tsx'
import {
  MwMenuCheckboxItem,
  MwMenuContent,
  MwMenuItem,
  MwMenuSectionLabel,
  MwMenuSeparator,
} from '#design/menus/menu.tsx'
import { Meta } from '#design/type/text.tsx'
import { MenuGroup, MenuTrigger } from '#kit/menus/menu/menu-parts.tsx'
import { MenuRoot } from '#kit/menus/menu/menu-root.tsx'
import { ComposerToolButton } from '#src/conversation/composer/composer-frame.tsx'
import { threadComposerWords } from '#src/conversation/session-pane/session-texts.ts'
import { openSettings } from '#src/navigation/settings-location.ts'
import { type ThreadConnector, ThreadConnectorsContext, useThreadConnectors } from './thread-connectors.ts'

type ThreadPlusSlotProps = {
  readonly projectId: string
  readonly threadId: string
  readonly onAddFiles?: () => void
}

/** Stands at the start of a thread's composer, for projects of a server. */
export function ThreadPlusSlot(props: ThreadPlusSlotProps) {
  const server = useContext(ThreadConnectorsContext)
  return server && <ServerPlusMenu {...props} {...server} />
}

type ServerPlusMenuProps = ThreadPlusSlotProps & { readonly serverId: string; readonly canManageServer: boolean }

function ServerPlusMenu({ serverId, canManageServer, projectId, threadId, onAddFiles }: ServerPlusMenuProps) {
  const { items, setOn } = useThreadConnectors(serverId, projectId, threadId)
  const manage = () => openSettings('server-connections', 'server-connectors')
  return (
    <ThreadPlusMenu
      items={items}
      onToggle={setOn}
      onManage={canManageServer ? manage : undefined}
      onAddFiles={onAddFiles}
    />
  )
}

type ThreadPlusMenuProps = {
  readonly items: readonly ThreadConnector[]
  readonly onToggle: (connectorId: string, on: boolean) => Promise<void>
  readonly onManage?: () => void
  readonly onAddFiles?: () => void
}

export function ThreadPlusMenu({ items, onToggle, onManage, onAddFiles }: ThreadPlusMenuProps) {
  const [hasFailed, setFailed] = useState(false)
  const toggle = async (id: string, on: boolean) => {
    setFailed(false)
    await onToggle(id, on).catch(() => setFailed(true))
  }
  return (
    <MenuRoot onOpenChange={isOpen => isOpen && setFailed(false)}>
      <MenuTrigger
        render={<ComposerToolButton aria-label={threadComposerWords.plusLabel} title={threadComposerWords.plusLabel} />}
      >
        <MwIcon name="plus" />
      </MenuTrigger>
      <MwMenuContent side="top" align="start">
        {onAddFiles && (
          <>
            <MwMenuItem onSelect={onAddFiles}>
              <MwIcon name="attach" size="small" />
              {threadComposerWords.addFiles}
            </MwMenuItem>
            <MwMenuSeparator />
          </>
        )}
        <MenuGroup>
          <MwMenuSectionLabel>Connectors</MwMenuSectionLabel>
          {items.length === 0 && <MwMenuItem disabled>No connectors in this server yet</MwMenuItem>}
          {items.map(({ id, name, on }) => (
            <MwMenuCheckboxItem key={id} value={id} checked={on} onCheckedChange={checked => void toggle(id, checked)}>
              {name}
            </MwMenuCheckboxItem>
          ))}
        </MenuGroup>
        {items.length > 0 && <Note>Off here doesn’t change other threads.</Note>}
        {hasFailed && <Note>That didn’t change. Try again.</Note>}
        <MwMenuSeparator />
        {onManage ? (
          <MwMenuItem onSelect={onManage}>{items.length > 0 ? 'Manage connectors' : 'Open server settings'}</MwMenuItem>
        ) : (
          <MwMenuItem disabled>Ask a server admin to add one</MwMenuItem>
        )}
      </MwMenuContent>
    </MenuRoot>
  )
}

const Note = ({ children }: { readonly children: string }) => (
  <MwStack paddingInline={2} paddingBlock={1}>
    <Meta as="p" role="status">
      {children}
    </Meta>
  </MwStack>
)
