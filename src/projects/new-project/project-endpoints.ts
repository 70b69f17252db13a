import { z } from '#core/zod.ts'
import { Project, ProjectTemplate } from '#modules/project/data.ts'
import { modulesPost } from '#src/backend/modules/modules-post.ts'
import type { Preferences } from '#src/host/preferences/preferences.ts'
import type { ContinueSource } from '#src/navigation/dialog-request.ts'
import { postedAnswer } from './posted-answer.ts'
import { ProjectExport } from './project-export.ts'

type NewProjectFields = {
  readonly serverId: string
  readonly name: string
  readonly purpose: string
  /** The conversation that it carries on. */
  readonly from?: ContinueSource
  readonly defaults: Preferences['projectDefaults']
  readonly requestId: string
}

/** `groupId` is the id of the project, which is also that of its channel. */
export async function createProject({ from, ...fields }: NewProjectFields): Promise<{ readonly groupId: string }> {
  const source = from && { name: from.name, channelId: from.channelId, link: from.link }
  const failed = 'Couldn’t start the project. Try again.'
  const answer = await modulesPost('/projects/create', { ...fields, ...(source && { from: source }) })
  return (await postedAnswer(answer, Started, { failed, unreadable: failed })).data
}

type TemplateSource = {
  readonly projectId: string
  /** Where the template will belong, such as `server:s-1`. */
  readonly scopeId: string
  readonly name: string
  readonly description?: string
}

export async function saveProjectTemplate(fields: TemplateSource): Promise<ProjectTemplate> {
  const answer = await modulesPost('/projects/save-template', fields)
  const texts = {
    failed: 'Couldn’t save the template. Try again.',
    unreadable: 'Couldn’t read the saved template response.',
  }
  return (await postedAnswer(answer, SavedTemplate, texts)).data.template
}

/** `warnings` tell what couldn't be taken over. */
export type CreatedProject = z.output<typeof Created>['data']

type FromTemplate = {
  readonly scopeId: string
  readonly templateId: string
  readonly name: string
  readonly requestId: string
}

export async function createProjectFromTemplate(fields: FromTemplate): Promise<CreatedProject> {
  const answer = await modulesPost('/projects/from-template', fields)
  const failed = 'Couldn’t create the project from this template. Try again.'
  return (await postedAnswer(answer, Created, { failed, unreadable: UNREADABLE_PROJECT })).data
}

type CloneSource = {
  readonly sourceProjectId: string
  readonly name: string
  readonly targetScopeId?: string
  readonly requestId: string
}

export async function cloneProject(fields: CloneSource): Promise<CreatedProject> {
  const answer = await modulesPost('/projects/clone', fields)
  const texts = {
    failed: 'Couldn’t clone the project. Try again.',
    unreadable: 'Couldn’t read the cloned project response.',
  }
  return (await postedAnswer(answer, Created, texts)).data
}

export async function exportProject(projectId: string): Promise<ProjectExport> {
  const answer = await modulesPost('/projects/export', { projectId })
  const texts = {
    failed: 'Couldn’t export this project. Try again.',
    unreadable: 'Couldn’t read the exported project bundle.',
  }
  return (await postedAnswer(answer, Exported, texts)).data
}

const UNREADABLE_PROJECT = 'Couldn’t read the created project response.'

const Started = z.object({ data: z.object({ groupId: z.string().min(1) }) })
const SavedTemplate = z.object({ data: z.object({ template: ProjectTemplate }) })
const Created = z.object({ data: z.object({ project: Project, warnings: z.array(z.string()).default([]) }) })
const Exported = z.object({ data: ProjectExport })
