import { type ComponentProps, Suspense, useMemo, useState } from 'react'
import { defaultToaster } from '#kit/overlays/toast/toaster.ts'
import { projectRecords } from '#modules/project/records.ts'
import { toastFailure } from '#src/backend/backend.ts'
import { serverPlaceId } from '#src/backend/backend-address.ts'
import { sendAsOwn, sessionName } from '#src/conversation/session/send-as-own.ts'
import { coordinatorSessionPort, restartCoordinator } from '#src/conversation/session/session-ports.ts'
import { unlinkedRowKey } from '#src/conversation/timeline/mirror-keys.ts'
import { mirrorNotice } from '#src/conversation/timeline/mirror-notice.ts'
import { useKeyed } from '#src/lib/kept-keys.ts'
import { waitHere } from '#src/lib/wait-here.ts'
import { useNavigateTo } from '#src/navigation/navigation.ts'
import { markChannelCreated } from '#src/places/directory/created-channels.ts'
import { MarkButton } from '#src/places/marks/mark-button.tsx'
import { useRecords } from '#src/records/records-binding.tsx'
import { isSameRepository } from '../data/project-links.ts'
import { ProjectUsageTab } from '../data/project-usage-tab.tsx'
import type { LoadedProject, ProjectData } from '../data/use-project-data.ts'
import { useProjectInstructions } from '../data/use-project-instructions.ts'
import { useProjectModels } from '../data/use-project-models.ts'
import { cloneProject, exportProject, saveProjectTemplate } from '../new-project/project-endpoints.ts'
import { downloadJsonFile, projectExportFileName } from '../new-project/project-export.ts'
import { useRefreshProjects } from '../new-project/use-refresh-projects.ts'
import { ProjectRepositories } from '../repositories/project-repositories.tsx'
import { useMirrorStatus } from '../repositories/use-mirror-status.tsx'
import type { EngineThread } from '../rows/work-rows.ts'
import type { SettingsTab } from '../settings/project-settings-sections.tsx'
import {
  IssueSyncSettings,
  LocalComputersPane,
  ProjectMemoryPane,
  ProjectSettingsSections,
} from '../workspace/late-views.ts'
import type { ProjectWorkspaceProps } from '../workspace/project-workspace-props.ts'
import type { ProjectCode } from './use-project-code.ts'

type ProjectSettingsProps = ProjectWorkspaceProps & {
  readonly project: ProjectData
  readonly loaded: LoadedProject
  readonly code: ProjectCode
  readonly threads: readonly EngineThread[]
  readonly openThread: (threadId: string) => void
  readonly open: boolean
  readonly onOpenChange: (open: boolean) => void
  /** The section that it opens on. */
  readonly tab: SettingsTab
  /** For those who may link repositories. */
  readonly onPickRepository?: (mode: 'link' | 'add') => void
}

/** The settings of a project, with all that they change. */
export function ProjectSettings(props: ProjectSettingsProps) {
  const { groupId, name, humanAssignees: people = [], project, loaded, threads, Wallet } = props
  const [section, setSection] = useState(props.tab)
  const instructions = useProjectInstructions(groupId)
  const models = useProjectModels(groupId)
  const titles = useMemo(() => new Map(threads.map(({ id, title }) => [id, title])), [threads])
  const nameOf = (id: string | undefined) => people.find(person => person.id === id)?.name ?? 'Someone'
  const { canEdit, canManage, team } = loaded
  const { code, dialog } = useCodeSettings(props, nameOf)
  return (
    <>
      <ProjectSettingsSections
        projectId={groupId}
        open={props.open}
        onOpenChange={props.onOpenChange}
        tab={props.tab}
        onTab={setSection}
        canEdit={canEdit}
        name={name}
        onSaveName={canManage ? props.onRename : undefined}
        icon={
          <MarkButton
            mark={props.mark}
            fallback="kanban"
            label="Change the project's icon and color"
            onChange={props.onMark}
          />
        }
        goal={loaded.purpose}
        onSaveGoal={project.saveGoal}
        instructions={instructions.text}
        instructionsBy={
          instructions.updatedAt === undefined
            ? undefined
            : { name: nameOf(instructions.updatedById), at: instructions.updatedAt }
        }
        onSaveInstructions={instructions.save}
        memory={
          <ProjectMemoryPane
            projectId={groupId}
            people={people}
            bots={team}
            onAsk={canEdit ? (...asked) => askAboutMemory(groupId, ...asked) : undefined}
          />
        }
        repositories={code}
        environment={props.code.links.environment}
        computer={<LocalComputersPane projectId={groupId} canEdit={canEdit} />}
        models={models}
        usage={
          props.open && section === 'usage' ? (
            <ProjectUsageTab projectId={groupId} threadTitles={titles} models={models} />
          ) : undefined
        }
        wallet={
          Wallet && (
            <Suspense>
              <Wallet walletId={`project:${groupId}`} />
            </Suspense>
          )
        }
        advanced={useAdvancedSettings(props)}
      />
      {dialog}
    </>
  )
}

function askAboutMemory(projectId: string, text: string, messageId: string) {
  const port = coordinatorSessionPort(projectId)
  return sendAsOwn(sessionName(port), port, `About the project's memory: ${text}`, messageId, [])
}

/** The project's repositories, and what keeps its own code in step with one. */
function useCodeSettings(props: ProjectSettingsProps, nameOf: (id: string | undefined) => string) {
  const { groupId, loaded, code, threads, openThread, onPickRepository } = props
  const { links, mirror, mirrored, linked, others } = code
  const nameOfBranch = (branch: string) => {
    const thread = threads.find(({ pulls }) => pulls?.some(pull => pull.branch === branch))
    return thread ? `“${thread.title}” branch` : branch
  }
  const status = useMirrorStatus({
    mirror,
    repository: mirrored ?? '',
    projectId: groupId,
    canEdit: loaded.canEdit,
    linkedBy: mirror.record && nameOf(mirror.record.linkedBy),
    branchName: nameOfBranch,
    openThread,
    relink: () => onPickRepository?.('link'),
  })
  const remove = async (repository: string) => {
    // Unlink the mirror first: it links its repository again.
    if (mirrored !== undefined && isSameRepository(mirrored, repository)) await mirror.unlink()
    await links.unlink(repository)
  }
  return {
    dialog: status.dialog,
    code: (
      <ProjectRepositories
        canEdit={loaded.canEdit}
        canManage={loaded.canManage}
        linked={linked?.fullName}
        others={others}
        linking={code.linking}
        ownCode={links.ownCode}
        mirror={status.view}
        unlinked={mirror.unlinked && mirrorNotice(unlinkedRowKey(mirror.unlinked), { person: nameOf }).before}
        onChoose={onPickRepository && (() => onPickRepository('link'))}
        onAdd={onPickRepository && (() => onPickRepository(linked ? 'add' : 'link'))}
        onRemove={remove}
        onPrimary={mirrored === undefined ? links.makePrimary : undefined}
        issueSync={
          <IssueSyncSettings
            projectId={groupId}
            canEdit={loaded.canEdit}
            boundRepos={[...(linked ? [linked.fullName] : []), ...others]}
          />
        }
      />
    ),
  }
}

/** What is done with a project as a whole. */
function useAdvancedSettings(props: ProjectSettingsProps): ComponentProps<typeof ProjectSettingsSections>['advanced'] {
  const { groupId, name, archived, onDelete, project, loaded } = props
  const { serverId } = loaded
  const scopeId = serverId && serverPlaceId(serverId)
  const { views } = useRecords(projectRecords)
  const keyed = useKeyed()
  const refreshProjects = useRefreshProjects()
  const navigate = useNavigateTo()

  const archive = async (next: boolean, isUndone = false) => {
    const isDone = await toastFailure(
      project.setArchived(next).then(() => true),
      'Couldn’t update the project. Try again.',
    )
    if (!isDone || isUndone) return
    const action = { label: 'Undo', onAction: () => void archive(!next, true) }
    defaultToaster.success(next ? 'Project archived.' : 'Project brought back.', { action })
  }
  return {
    projectName: name,
    paused: loaded.paused,
    hasTasks: loaded.hasTasks,
    onPause: project.setPaused,
    onRestart: () => restartCoordinator(groupId),
    onSaveTemplate: scopeId
      ? async template => {
          await saveProjectTemplate({ projectId: groupId, scopeId, ...template })
          await views.listTemplates({ scopeId }).refresh()
        }
      : undefined,
    async onClone(cloneName) {
      const source = { sourceProjectId: groupId, name: cloneName, ...(scopeId && { targetScopeId: scopeId }) }
      const cloning = keyed('clone', requestId => cloneProject({ ...source, requestId }), { sent: source })
      const { answer, isHere } = await waitHere(cloning)
      const clone = answer.project
      defaultToaster.success(`Cloned into ${clone.name}.`)
      if (!serverId) return
      await refreshProjects(serverId)
      markChannelCreated(clone.id)
      if (isHere) navigate(`/channels/${serverId}/${clone.id}`)
    },
    async onExport() {
      const bundle = await exportProject(groupId)
      downloadJsonFile(projectExportFileName(bundle.project.slug || name), bundle)
    },
    archive: archived === undefined ? undefined : { archived, onArchive: next => archive(next) },
    onDelete,
    ...(!props.canCreateProjects && { onSaveTemplate: undefined, onClone: undefined }),
  }
}
