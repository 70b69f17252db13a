import { recordsSpec } from '#core/records-spec.ts'
import { project } from './contract.ts'

export const projectRecords = recordsSpec(project, {
  records: {
    Project: {
      key: 'id',
      version: 'version',
      reads: { get: { id: 'id' } },
      upserts: ['created', 'updated'],
      removes: ['removed'],
    },
    ProjectTemplate: {
      key: 'id',
      version: 'updatedAt',
      reads: { getTemplate: { scopeId: 'scopeId', id: 'id' } },
      upserts: ['templateSaved'],
      removes: ['templateDeleted'],
    },
  },
  commands: {
    rename: { answers: 'Project' },
    retire: { answers: 'Project' },
    saveTemplate: { answers: 'ProjectTemplate' },
    deleteTemplate: { removes: 'ProjectTemplate' },
  },
  views: {
    get: { events: ['updated', 'removed'], commands: ['rename', 'retire'] },
    list: {
      // Else a project that somebody renames keeps its old name for all others.
      followsRows: true,
      events: ['created', 'updated', 'removed', 'joined', 'left'],
      commands: ['rename', 'retire'],
      topicFields: { memberId: 'userId' },
    },
    listTemplates: { events: ['templateSaved', 'templateDeleted'], commands: ['saveTemplate', 'deleteTemplate'] },
  },
})
