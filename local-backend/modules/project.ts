import { project } from '#modules/project/contract.ts'
import type { Member, Project, ProjectTemplate } from '#modules/project/data.ts'
import { addProject, changeProject, projectOf, projects } from '../places/projects.ts'
import { mayIn } from '../places/rights.ts'
import { seesScope } from '../places/scopes.ts'
import { notAllowed } from '../server/endpoint.ts'
import { defineHandlers, type Caller } from '../server/handlers.ts'
import type { Store } from '../server/store.ts'
import { feedOnly } from './feed-only.ts'

const templates = (store: Store, scopeId: string) => store.table<ProjectTemplate>(`projectTemplates ${scopeId}`)

export const projectModule = defineHandlers(project, {
  create({ name }, context) {
    if (!/[\p{L}\p{N}]/u.test(name)) throw context.refuse('NAME_HAS_NO_LETTERS')
    const maker: Member = { id: context.userId, kind: 'person', rights: ['read', 'write'] }
    return addProject(context, { id: context.newId(), name, members: [maker] })
  },

  rename({ id, name }, context) {
    const known = changeable(context, id)
    return known.name === name ? known : changeProject(context, known, { name })
  },

  addMember({ id, memberId, kind, rights }, context) {
    const known = changeable(context, id)
    const others = known.members.filter(member => member.id !== memberId)
    const changed = changeProject(context, known, { members: [...others, { id: memberId, kind, rights }] })
    context.emit('joined', { projectId: id, memberId, project: changed })
    return changed
  },

  removeMember({ id, memberId }, context) {
    const known = changeable(context, id)
    const members = known.members.filter(member => member.id !== memberId)
    if (members.length === known.members.length) throw context.refuse('NOT_A_MEMBER')
    const changed = changeProject(context, known, { members })
    context.emit('left', { projectId: id, memberId, project: changed })
    context.revoke(memberId, `projects:${id}`)
    return changed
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

  remove({ id }, { store, userId, refuse, emit }) {
    const known = projects(store).get(id)
    if (!known) return { removed: 0 }
    if (!projectOf(store, userId, id, 'write')) throw notAllowed()
    if (known.state !== 'archived') throw refuse('NOT_ENDED')
    projects(store).remove(id)
    emit('removed', { id })
    return { removed: 1 }
  },

  sync: feedOnly,
  end: feedOnly,
  known: feedOnly,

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

/** One whose name and members are kept here. */
function changeable(context: Caller<'NOT_FOUND' | 'MANAGED_ELSEWHERE'>, id: string): Project {
  const known = ownProject(context, id)
  if (known.source === 'feed') throw context.refuse('MANAGED_ELSEWHERE')
  return known
}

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
