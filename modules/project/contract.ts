import { defineContract } from '#core/contract.ts'
import { z } from '#core/zod.ts'
import { count, Erased } from '../fields.ts'
import { offeredAs, offeredFreely, offeredOnApproval, onlyBackend } from '../offered.ts'
import * as data from './data.ts'
import { TemplateSetup } from './template-setup.ts'

const { Member, Membership, Project, projectId, projectName, ProjectTemplate, TemplateRemoved } = data

const ById = z.object({ id: projectId })
const Template = z.object({ scopeId: projectId, id: projectId })

const Snapshot = Project.pick({ id: true, name: true, slug: true, state: true, members: true }).extend({
  marker: count.describe('An older snapshot than the last one changes nothing'),
})

const noProject = { NOT_FOUND: { status: 404, message: 'No project with this id' } }
const notOurs = {
  ...noProject,
  MANAGED_ELSEWHERE: {
    status: 409,
    message: 'This project is kept by the system that sent it, so it can’t be changed here',
  },
}
const removed = { REMOVED: { status: 410, message: 'This project was removed, so nothing can make it again' } }
const noTemplate = { TEMPLATE_NOT_FOUND: { status: 404, message: 'No template with this id in this scope' } }

const onlyBy = (reason: string) => ({ tool: { reason }, cli: { reason } })
const onlyByFeed = { ...onlyBy('Only the feed of the other system sends it.'), capability: 'project.sync' } as const

const aboutProject = 'projects:{id}'
const aboutMember = 'members:{memberId}:projects'
const aboutTemplates = 'scopes:{scopeId}:project-templates'

export const project = defineContract({
  name: 'project',
  description: 'The projects in which people and bots work together, with their members and reusable setups.',
  data: { Project, Member, Membership, ProjectTemplate, TemplateSetup, TemplateRemoved },
  requestIds: { keepHours: 24 },
  commands: {
    create: {
      ...offeredFreely,
      description: 'Make a project. The caller is its first member.',
      consequence: null,
      effect: 'write',
      input: z.object({ name: projectName }),
      output: Project,
      errors: {
        ...removed,
        ALREADY_CREATED: { status: 409, message: 'This owner already holds a project' },
        NAME_HAS_NO_LETTERS: {
          status: 400,
          message: 'The name needs a letter or a number for the short form',
        },
      },
      capability: { reason: 'The caller becomes its first member and gains no other project by it.' },
      emits: ['created', 'joined'],
      example: { name: 'Offline release' },
    },
    rename: {
      ...offeredFreely,
      description: 'Give a project a new name. Its short form for links stays.',
      consequence: null,
      effect: 'write',
      input: z.object({ id: projectId, name: projectName }),
      output: Project,
      errors: notOurs,
      capability: 'project.write',
      emits: ['updated'],
      example: { id: 'project-1', name: 'Offline release' },
    },
    addMember: {
      ...offeredFreely,
      description: 'Let a person or a bot into a project. For one who is in already, the rights are replaced.',
      consequence: 'Lets somebody into this project',
      effect: 'write',
      input: z.object({
        id: projectId,
        memberId: projectId,
        kind: data.kind,
        rights: data.rights.default(['read', 'write']),
      }),
      output: Project,
      errors: notOurs,
      capability: 'project.write',
      emits: ['updated', 'joined'],
      example: { id: 'project-1', memberId: 'person-2', kind: 'person' },
    },
    removeMember: {
      ...offeredOnApproval('Took someone out of a project', 'Taking someone out of a project'),
      description: 'Take a person or a bot out of a project.',
      consequence: 'Removes this member from the project',
      effect: 'destructive',
      input: z.object({ id: projectId, memberId: projectId }),
      output: Project,
      errors: { ...notOurs, NOT_A_MEMBER: { status: 404, message: 'This person or bot isn’t in the project' } },
      capability: 'project.write',
      emits: ['updated', 'left'],
      example: { id: 'project-1', memberId: 'person-2' },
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
    sync: {
      ...onlyByFeed,
      description: 'Replace a project and its members with a snapshot from the other system.',
      consequence: onlyBackend,
      effect: 'write',
      input: Snapshot,
      output: Project,
      errors: removed,
      emits: ['updated', 'joined', 'left'],
      example: {
        id: 'project-1',
        name: 'Offline release',
        slug: 'offline-release',
        state: 'active',
        members: [{ id: 'person-2', kind: 'person', rights: ['read'] }],
        marker: 1,
      },
    },
    end: {
      ...onlyByFeed,
      description: 'Mark a project as ended in the other system. It keeps its members.',
      consequence: onlyBackend,
      effect: 'write',
      input: z.object({ id: projectId, marker: count }),
      output: Project,
      errors: noProject,
      emits: ['updated'],
      example: { id: 'project-1', marker: 2 },
    },
    retire: {
      ...onlyBy('Only the removal of a project’s rows ends it, before its last step.'),
      description:
        'End a project that is being deleted. It keeps its members, so that a removal that failed can be run again.',
      consequence: onlyBackend,
      effect: 'destructive',
      input: ById,
      output: Project,
      errors: noProject,
      capability: 'project.write',
      emits: ['updated'],
      example: { id: 'project-1' },
    },
    remove: {
      ...onlyBy('Only the removal of a project’s rows takes the project away, as its last step.'),
      description: 'Remove a project that has ended, for good.',
      consequence: onlyBackend,
      effect: 'destructive',
      input: ById,
      output: Erased,
      errors: { NOT_ENDED: { status: 409, message: 'The project hasn’t ended. End it first' } },
      capability: 'project.write',
      emits: ['removed'],
      example: { id: 'project-1' },
    },
    known: {
      ...onlyByFeed,
      description: 'List the projects of the other system that still have members, so that it can end those it lost.',
      effect: 'read',
      input: z.object({}),
      output: z.array(projectId),
      errors: {},
      example: {},
    },
    saveTemplate: {
      ...offeredAs('Saved a project template', 'Saving a project template'),
      description:
        'Save a reusable setup in a scope: instructions, schedules, models and environments, without any secret’s value.',
      consequence: null,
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
      ...offeredOnApproval('Deleted a project template', 'Deleting a project template'),
      description: 'Delete a template from a scope.',
      consequence: 'Deletes this template',
      effect: 'destructive',
      input: Template,
      output: TemplateRemoved,
      errors: noTemplate,
      capability: 'project.templateWrite',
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
