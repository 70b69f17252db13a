import { useState } from 'react'
import { OutlineButton } from '#design/button/button.tsx'
import { EmptyState } from '#design/states/empty-state.tsx'
import { Shield } from '#design/states/shield.tsx'
import { errorText } from '#src/lib/error-text.ts'
import type { ProjectWorkspaceProps } from './project-workspace-props.ts'
import { ProjectWorkspaceScreen } from './project-workspace-screen.tsx'

/** A project: the chat with its coordinator, beside all the work that comes of it. */
export function ProjectWorkspace(props: ProjectWorkspaceProps) {
  const { groupId } = props
  const [tries, setTries] = useState(0)
  return (
    <Shield
      revision={`${groupId} ${tries}`}
      fallback={error => (
        <div role="alert">
          <EmptyState
            icon="warning"
            title="Couldn’t load this project"
            description={errorText(error, 'Check your connection and try again.')}
            action={<OutlineButton onClick={() => setTries(tries + 1)}>Retry project</OutlineButton>}
          />
        </div>
      )}
    >
      <ProjectWorkspaceScreen key={groupId} {...props} />
    </Shield>
  )
}
