import { project } from '#modules/project/contract.ts'
import type { Project, ProjectTemplate } from '#modules/project/data.ts'
import { changeProject, projectOf, projects } from '../places/projects.ts'
import { mayIn } from '../places/rights.ts'
import { seesScope } from '../places/scopes.ts'
import { notAllowed } from '../server/endpoint.ts'
import { defineHandlers, type Caller } from '../server/handlers.ts'
import type { Store } from '../server/store.ts'

const templates = (store: Store, scopeId: string) => store.table<ProjectTemplate>(`projectTemplates ${scopeId}`)

export const projectModule = defineHandlers(project, {
  rename({ id, name }, context) {
    const known = ownProject(context, id)
    if (known.source === 'feed') throw context.refuse('MANAGED_ELSEWHERE')
    return known.name === name ? known : changeProject(context, known, { name })
  },

  get({ id }, { store, userId, refuse }) {
    const known = projectOf(store, userId, id, 'read')
    if (!known) throw refuse('NOT_FOUND')
    return known
  },

  list: (_, { store, userId }) =>
    newestFirst([...projects(store).values()].filter(({ members }) => members.some(({ id }) => id === userId))),

  retire({ id }, context) {
    const known = ownProject(context, id)
    return known.state === 'archived' ? known : changeProject(context, known, { state: 'archived' })
  },

  saveTemplate({ description = '', ...fields }, context) {
    const { store, userId, now, newId, emit } = context
    checkTemplates(context, fields.scopeId, 'change')
    const dates = { createdAt: now, updatedAt: now }
    const template = { ...fields, description, id: newId(), createdBy: userId, ...dates }
    templates(store, fields.scopeId).put(template.id, template)
    emit('templateSaved', template)
    return template
  },

  getTemplate({ scopeId, id }, context) {
    checkTemplates(context, scopeId, 'read')
    const template = templates(context.store, scopeId).get(id)
    if (!template) throw context.refuse('TEMPLATE_NOT_FOUND')
    return template
  },

  listTemplates({ scopeId }, context) {
    checkTemplates(context, scopeId, 'read')
    return newestFirst([...templates(context.store, scopeId).values()])
  },

  deleteTemplate({ scopeId, id }, context) {
    const { store, userId, now, refuse, emit } = context
    checkTemplates(context, scopeId, 'change')
    if (!templates(store, scopeId).get(id)) throw refuse('TEMPLATE_NOT_FOUND')
    templates(store, scopeId).remove(id)
    const removed = { id, scopeId, removedBy: userId, removedAt: now }
    emit('templateDeleted', removed)
    return removed
  },
})

const newestFirst = <Row extends { readonly updatedAt: string }>(rows: Row[]) =>
  rows.sort((a, b) => (a.updatedAt < b.updatedAt ? 1 : -1))

/** One that the caller may change. */
function ownProject({ store, userId, refuse }: Caller, id: string): Project {
  if (!projectOf(store, userId, id, 'read')) throw refuse('NOT_FOUND')
  const known = projectOf(store, userId, id, 'write')
  if (!known) throw notAllowed()
  return known
}

/** Whoever may begin projects in a server keeps its templates. */
function checkTemplates({ store, userId }: Caller<never>, scopeId: string, what: 'read' | 'change') {
  const serverId = scopeId.replace('server:', '')
  const may =
    what === 'read' ? seesScope(store, userId, scopeId) : mayIn(store, serverId, userId, 'can_create_projects')
  if (!may) throw notAllowed()
}
