import { useState, useSyncExternalStore } from 'react'
import { Button } from '#design/button/button.tsx'
import { MwStack } from '#design/layout/stacks.tsx'
import { DialogHeading, MwDialogBody, MwDialogFooter } from '#design/overlays/dialog-parts.tsx'
import { MwDialogContent } from '#design/overlays/dialog.tsx'
import { MutedText, Text } from '#design/type/text.tsx'
import { DialogRoot } from '#kit/overlays/dialog/dialog-parts.tsx'
import type { GitHubConnection } from './github-connection.ts'
import { ConnectGitHubButton, GitHubConnectionState } from './github-connection-state.tsx'
import { createServerGitHub } from './server-github.ts'

type ServerGitHubDialogProps = {
  readonly serverId: string
  readonly viewerId: string
  readonly onClose: () => void
}

/** The connection of a server by its id. */
export function ServerGitHubDialog({ serverId, viewerId, onClose }: ServerGitHubDialogProps) {
  const [github] = useState(() => createServerGitHub(serverId, viewerId))
  return <GitHubConnectionDialog github={github} onClose={onClose} />
}

type GitHubConnectionDialogProps = { readonly github: GitHubConnection; readonly onClose: () => void }

export function GitHubConnectionDialog({ github, onClose }: GitHubConnectionDialogProps) {
  const snapshot = useSyncExternalStore(github.subscribe, github.getSnapshot)
  const [isOpen, setOpen] = useState(true)
  return (
    <DialogRoot open={isOpen} onOpenChange={setOpen} onOpenChangeComplete={open => !open && onClose()}>
      <MwDialogContent>
        <DialogHeading title="Server GitHub connection">
          This connection is shared by projects in this server. Changes can affect their repository access.
        </DialogHeading>
        <MwDialogBody>
          {snapshot.phase === 'ready' ? (
            <>
              <MwStack gap={1}>
                <Text as="h3" variant="title">
                  {snapshot.organization}
                </Text>
                <MutedText>Connected · {snapshot.repositories.length} accessible repositories</MutedText>
              </MwStack>
              <MwStack gap={1}>
                <Text as="h3" variant="title">
                  Repository access
                </Text>
                <MutedText>Choose which repositories this GitHub App can access on GitHub.</MutedText>
              </MwStack>
              <ConnectGitHubButton github={github} again />
            </>
          ) : (
            <GitHubConnectionState github={github} snapshot={snapshot} />
          )}
        </MwDialogBody>
        <MwDialogFooter>
          <Button onClick={() => setOpen(false)}>Done</Button>
        </MwDialogFooter>
      </MwDialogContent>
    </DialogRoot>
  )
}
