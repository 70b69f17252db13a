import { defineContract } from '#core/contract.ts'
import { z } from '#core/zod.ts'
import { offeredAs, offeredFreely } from '../offered.ts'
import * as data from './data.ts'
import { TemplateSetup } from './template-setup.ts'

const { Member, Membership, Project, projectId, projectName, ProjectTemplate, TemplateRemoved } = data

const ById = z.object({ id: projectId })
const Template = z.object({ scopeId: projectId, id: projectId })

const noProject = { NOT_FOUND: { status: 404, message: 'No project with this id' } }
const noTemplate = { TEMPLATE_NOT_FOUND: { status: 404, message: 'No template with this id in this scope' } }

const onlyByRemoval = (reason: string) => ({ tool: { reason }, cli: { reason } })

const aboutProject = 'projects:{id}'
const aboutMember = 'members:{memberId}:projects'
const aboutTemplates = 'scopes:{scopeId}:project-templates'

export const project = defineContract({
  name: 'project',
  description: 'The projects in which people and bots work together, with their members and reusable setups.',
  data: { Project, Member, Membership, ProjectTemplate, TemplateSetup, TemplateRemoved },
  requestIds: { keepHours: 24 },
  commands: {
    rename: {
      ...offeredFreely,
      description: 'Give a project a new name. Its short form for links stays.',
      effect: 'write',
      input: z.object({ id: projectId, name: projectName }),
      output: Project,
      errors: {
        ...noProject,
        MANAGED_ELSEWHERE: {
          status: 409,
          message: 'This project is kept by the system that sent it, so it can’t be changed here',
        },
      },
      capability: 'project.write',
      emits: ['updated'],
      example: { id: 'project-1', name: 'Offline release' },
    },
    get: {
      ...offeredAs('Read the project', 'Reading the project'),
      description: 'Show one project with its members.',
      effect: 'read',
      input: ById,
      output: Project,
      errors: noProject,
      capability: 'project.read',
      example: { id: 'project-1' },
    },
    list: {
      ...offeredAs('Listed projects', 'Listing projects'),
      description: 'List the projects the caller is in, last changed first.',
      effect: 'read',
      input: z.object({}),
      output: z.array(Project),
      errors: {},
      capability: { reason: 'It reads all projects and returns only the caller’s.' },
      example: {},
    },
    retire: {
      ...onlyByRemoval('Only the removal of a project’s rows ends it, before its last step.'),
      description:
        'End a project that is being deleted. It keeps its members, so that a removal that failed can be run again.',
      effect: 'destructive',
      input: ById,
      output: Project,
      errors: noProject,
      capability: 'project.write',
      emits: ['updated'],
      example: { id: 'project-1' },
    },
    saveTemplate: {
      ...offeredAs('Saved a project template', 'Saving a project template'),
      description:
        'Save a reusable setup in a scope: instructions, schedules, models and environments, without any secret’s value.',
      effect: 'write',
      input: z.object({
        scopeId: projectId,
        name: projectName,
        description: data.templateDescription.optional(),
        sourceProjectId: projectId.optional(),
        setup: TemplateSetup,
      }),
      output: ProjectTemplate,
      errors: {},
      capability: 'project.templateWrite',
      emits: ['templateSaved'],
      example: { scopeId: 'server:s-1', name: 'Phone app', setup: {} },
    },
    getTemplate: {
      ...offeredAs('Read a project template', 'Reading a project template'),
      description: 'Read one template of a scope.',
      effect: 'read',
      input: Template,
      output: ProjectTemplate,
      errors: noTemplate,
      capability: 'project.templateRead',
      example: { scopeId: 'server:s-1', id: 'template-1' },
    },
    listTemplates: {
      ...offeredAs('Listed project templates', 'Listing project templates'),
      description: 'List the templates of a scope, last updated first.',
      effect: 'read',
      input: z.object({ scopeId: projectId }),
      output: z.array(ProjectTemplate),
      errors: {},
      capability: 'project.templateRead',
      example: { scopeId: 'server:s-1' },
    },
    deleteTemplate: {
      description: 'Delete a template from a scope.',
      effect: 'destructive',
      input: Template,
      output: TemplateRemoved,
      errors: noTemplate,
      capability: 'project.templateWrite',
      tool: { needsApproval: true, did: 'Deleted a project template', doing: 'Deleting a project template' },
      cli: true,
      emits: ['templateDeleted'],
      example: { scopeId: 'server:s-1', id: 'template-1' },
    },
  },
  events: {
    created: { description: 'A project was made.', topic: aboutProject, payload: Project },
    updated: {
      description: 'A project’s name, state or members changed. The payload is the project as it is now.',
      topic: aboutProject,
      payload: Project,
    },
    removed: { description: 'A project was removed.', topic: aboutProject, payload: ById },
    joined: { description: 'A person or a bot joined a project.', topic: aboutMember, payload: Membership },
    left: { description: 'A person or a bot left a project.', topic: aboutMember, payload: Membership },
    templateSaved: { description: 'A template was saved in a scope.', topic: aboutTemplates, payload: ProjectTemplate },
    templateDeleted: {
      description: 'A template was deleted from a scope.',
      topic: aboutTemplates,
      payload: TemplateRemoved,
    },
  },
})
