import { defaultToaster } from '#kit/overlays/toast/toaster.ts'
import { bindingRecords } from '#modules/binding/records.ts'
import { channelRecords } from '#modules/channel/records.ts'
import { fileRecords } from '#modules/file/records.ts'
import { mirrorRecords } from '#modules/mirror/records.ts'
import { serverPlaceId } from '#src/backend/backend-address.ts'
import { toastFailure } from '#src/backend/failure-message.ts'
import { settleCommand } from '#src/backend/modules/settle-command.ts'
import { getPreferences } from '#src/host/preferences/preferences.ts'
import type { ContinueSource } from '#src/navigation/dialog-request.ts'
import { useKeyed } from '#src/lib/kept-keys.ts'
import { useRecords } from '#src/records/records-binding.tsx'
import { errorText } from '#src/lib/error-text.ts'
import {
  applyRepositoryChoice,
  githubKey,
  linkMirror,
  linkRepository,
  REPOSITORY,
} from '../repositories/link-repository.ts'
import { trackPendingRepositoryLink } from '../repositories/pending-repository-links.ts'
import type { NewProjectRequest } from './new-project.tsx'
import { createProject, createProjectFromTemplate } from './project-endpoints.ts'
import { uploadProjectFiles } from '../library/upload-project-files.ts'
import { useRefreshProjects } from './use-refresh-projects.ts'

type NewFields = Omit<NewProjectRequest, 'files' | 'repositories'>

/** Makes a project and answers its id. What it is given comes after it. */
export function useStartProject(from?: ContinueSource) {
  const { commands: bindings } = useRecords(bindingRecords)
  const { commands: mirrors } = useRecords(mirrorRecords)
  const { commands: channels } = useRecords(channelRecords)
  const { commands: files } = useRecords(fileRecords)
  const refreshProjects = useRefreshProjects()
  const keyed = useKeyed()

  const make = async ({ serverId, name, goal, templateId }: NewFields, requestId: string) => {
    if (templateId === undefined) {
      const { projectDefaults: defaults } = getPreferences()
      const { groupId } = await createProject({ serverId, name, purpose: goal || name, from, defaults, requestId })
      return groupId
    }
    const scopeId = serverPlaceId(serverId)
    const { project, warnings } = await createProjectFromTemplate({ scopeId, templateId, name, requestId })
    if (warnings.length > 0) {
      const count = warnings.length === 1 ? '1 setup warning' : `${warnings.length} setup warnings`
      defaultToaster.error(`Created ${name}, with ${count}.`)
    }
    // A template has no place for the goal.
    if (goal) {
      // Stored until it has arrived: the form with the words is closed by then.
      const saving = settleCommand(channels.setTopic({ id: project.id, topic: goal }))
      void toastFailure(saving, `Created ${name}, but couldn’t save its goal.`)
    }
    return project.id
  }

  const linkAll = async (projectId: string, { serverId, repositories }: NewProjectRequest) => {
    const [first, ...others] = repositories
    const links = [
      ...repositories.map(repository => ({ repository, choice: 'start' })),
      ...(first ? [{ repository: first, choice: 'mirror' }] : []),
    ]
    for (const { repository, choice } of links) {
      const { fullName } = repository
      const onGitHub = { name: fullName, via: serverId }
      const steps = {
        link: () => linkRepository(bindings, projectId, onGitHub),
        keepInStep: () => linkMirror(mirrors, projectId, onGitHub),
      }
      await trackPendingRepositoryLink(projectId, fullName, () => applyRepositoryChoice(steps, choice)).catch(
        (error: unknown) => {
          const why = errorText(error, 'try again')
          defaultToaster.error(`Couldn’t add ${fullName}: ${why}. Add it in settings under Repositories.`)
        },
      )
    }
    // The last one that was linked holds, and people take the first for it.
    if (first && others.length > 0) {
      const thing = {
        kind: REPOSITORY,
        thingId: githubKey({ name: first.fullName, via: serverId }),
        placeId: projectId,
      }
      const promoted = settleCommand(bindings.promote(thing, { direct: true }))
      await toastFailure(promoted, `Couldn’t make ${first.fullName} the primary repository.`)
    }
  }

  return async (request: NewProjectRequest): Promise<string> => {
    const { serverId, name, goal, templateId } = request
    const fields = { serverId, name, goal, templateId }
    const projectId = await keyed('make', requestId => make(fields, requestId), { sent: fields })
    void linkAll(projectId, request)
    uploadProjectFiles(files, projectId, request.files).catch(() =>
      defaultToaster.error('Couldn’t add the files to the project. Add them from the project’s settings.'),
    )
    await refreshProjects(request.serverId)
    return projectId
  }
}
