import { arriveAt } from '#src/host/arrival.ts'
import { waitHere } from '#src/lib/wait-here.ts'
import type { ContinueSource } from '#src/navigation/dialog-request.ts'
import { NewProject } from './new-project.tsx'
import { useStartProject } from './use-start-project.ts'

type NewProjectDialogProps = {
  readonly servers: Parameters<typeof NewProject>[0]['servers']
  readonly viewerId: string
  /** The conversation that the project carries on. */
  readonly from?: ContinueSource
  /** `isHere` tells whether the person has waited for it. */
  readonly onStarted: (projectId: string, serverId: string, isHere: boolean) => void
  readonly onClose: () => void
}

/** Starts a project. */
export function NewProjectDialog({ servers, viewerId, from, onStarted, onClose }: NewProjectDialogProps) {
  const start = useStartProject(from)
  return (
    <NewProject
      servers={servers}
      viewerId={viewerId}
      defaultName={from?.projectName}
      description={from && descriptionOf(from)}
      onSubmit={async request => {
        const starting = start(request)
        arriveAt(starting)
        const { answer: projectId, isHere } = await waitHere(starting)
        onStarted(projectId, request.serverId, isHere)
      }}
      onClose={onClose}
    />
  )
}

function descriptionOf({ name, isPrivate = false }: ContinueSource): string {
  const start = `Starts from ${name}. The coordinator reads it first.`
  return isPrivate ? `${start} Only those who see it, and the server’s owner and admins, will see the project.` : start
}
