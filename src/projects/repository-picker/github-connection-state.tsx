import { type ReactNode, useState } from 'react'
import { Button, OutlineButton } from '#design/button/button.tsx'
import { type IconName, MwIcon } from '#design/icons/icon.tsx'
import { Spinner } from '#design/indicators/spinner.tsx'
import { MwRow, MwStack } from '#design/layout/stacks.tsx'
import { Note, Text } from '#design/type/text.tsx'
import { failureMessage } from '#src/backend/failure-message.ts'
import { FormError } from '#src/forms/form-notes.tsx'
import { useBusy } from '#src/forms/use-busy.ts'
import type { GitHubConnection, GitHubConnectionSnapshot } from './github-connection.ts'

type GitHubConnectionStateProps = { readonly github: GitHubConnection; readonly snapshot: GitHubConnectionSnapshot }

/** What stands in the way of a server's repositories, and what can be done about it. */
export function GitHubConnectionState({ github, snapshot }: GitHubConnectionStateProps) {
  const { serverSettings } = github
  switch (snapshot.phase) {
    case 'ready':
      return null
    case 'loading':
      return <Waiting>Loading GitHub access…</Waiting>
    case 'forbidden':
      return (
        <Panel icon="lock" title="Administrator access needed">
          A server owner or administrator can connect GitHub and link a repository. You can still create a project
          without one.
        </Panel>
      )
    case 'waiting':
      return (
        <MwStack gap={3} align="start">
          <Waiting>Waiting for GitHub authorization…</Waiting>
          <Note>Finish in your browser, then return here. This view updates automatically and keeps your draft.</Note>
          {snapshot.continueURL && (
            <OutlineButton render={<a href={snapshot.continueURL} target="_blank" rel="noopener noreferrer" />}>
              Reopen GitHub
            </OutlineButton>
          )}
        </MwStack>
      )
    case 'error':
      return (
        <MwStack gap={3} align="start">
          <MwStack role="alert" gap={1}>
            <Text as="h3" variant="title">
              Couldn’t load GitHub
            </Text>
            <Note>{snapshot.error}</Note>
          </MwStack>
          <OutlineButton onClick={github.refresh}>Try again</OutlineButton>
          <Note>
            {serverSettings
              ? 'Still not loading? Check the connection in Server settings.'
              : 'Still not loading? Connect the server again.'}
          </Note>
          {serverSettings ? (
            <OpenServerSettings onOpen={serverSettings} />
          ) : (
            <ConnectGitHubButton github={github} again />
          )}
        </MwStack>
      )
    case 'disconnected':
      return serverSettings ? (
        <Panel title="This server isn’t connected to GitHub" action={<OpenServerSettings onOpen={serverSettings} />}>
          Connect a GitHub organization in Server settings, under Connections. Then its repositories show here.
        </Panel>
      ) : (
        <Panel title="Connect GitHub to this server" action={<ConnectGitHubButton github={github} />}>
          Choose an organization and the repositories harborloom can access. Other projects in this server can use this
          connection too.
        </Panel>
      )
  }
}

type PanelProps = {
  readonly icon?: IconName
  readonly title: string
  readonly action?: ReactNode
  readonly children: ReactNode
}

const Panel = ({ icon, title, action, children }: PanelProps) => (
  <MwStack gap={3} align="start">
    {icon && <MwIcon name={icon} />}
    <MwStack gap={1}>
      <Text as="h3" variant="title">
        {title}
      </Text>
      <Note>{children}</Note>
    </MwStack>
    {action}
  </MwStack>
)

const Waiting = ({ children }: { readonly children: string }) => (
  <MwRow role="status" gap={2}>
    <Spinner size="small" />
    <Text>{children}</Text>
  </MwRow>
)

const OpenServerSettings = ({ onOpen }: { readonly onOpen: () => void }) => (
  <OutlineButton onClick={onOpen}>
    <MwIcon name="settings" size="small" />
    Open Server settings
  </OutlineButton>
)

type ConnectProps = {
  readonly github: GitHubConnection
  /** It was connected before. */
  readonly again?: boolean
}

export function ConnectGitHubButton({ github, again = false }: ConnectProps) {
  const [error, setError] = useState('')
  const [isOpening, connect] = useBusy(async () => {
    setError('')
    try {
      const url = await github.connect()
      if (url) window.open(url, '_blank', 'noopener,noreferrer')
    } catch (failure) {
      setError(failureMessage(failure, 'Couldn’t open GitHub. Try again.'))
    }
  })
  return (
    <MwStack gap={2} align="start">
      <Button variant={again ? 'outline' : 'primary'} disabled={isOpening} onClick={() => void connect()}>
        {isOpening ? <Spinner size="small" /> : <MwIcon name="branch" size="small" />}
        {isOpening ? 'Opening GitHub…' : again ? 'Reconnect GitHub' : 'Connect GitHub'}
        <MwIcon name="arrowUpRight" size="small" />
      </Button>
      <FormError>{error}</FormError>
    </MwStack>
  )
}
