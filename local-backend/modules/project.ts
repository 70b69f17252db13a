import { project } from '#modules/project/contract.ts'
import type { Member, Project, ProjectTemplate } from '#modules/project/data.ts'
import { homes } from '../places/places.ts'
import { addProject, changeProject, dropMember, projects, putMember } from '../places/projects.ts'
import { canReach } from '../places/reach.ts'
import { managesProject, projectOf, seesScope, shownProject } from '../places/scopes.ts'
import { giveBack } from '../places/wallets.ts'
import { recordsOf } from '../records/records.ts'
import { notAllowed } from '../server/endpoint.ts'
import { defineHandlers, type AnyCaller, type Caller } from '../server/handlers.ts'
import { newestFirst } from '../server/paging.ts'
import { feedOnly } from './feed-only.ts'

/** Kept by all who may begin projects in a server. */
const templates = recordsOf(project, 'ProjectTemplate', { newestBy: 'updatedAt', relation: 'can_create_projects' })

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
    const { store, userId } = context
    const before = known.members.find(member => member.id === memberId)
    const losesRight = before?.rights.some(right => !rights.includes(right))
    if (losesRight && memberId !== userId) checkManager(context, id)
    // Nobody is drawn into a project by people whom they have nothing to do with.
    const isNear = homes(store).get(id)
      ? seesScope(store, memberId, `channel:${id}`)
      : canReach(store, userId, memberId)
    if (!isNear) throw notAllowed()
    return putMember(context, known, { id: memberId, kind, rights: [...new Set(rights)] })
  },

  removeMember({ id, memberId }, context) {
    const known = changeable(context, id)
    if (memberId !== context.userId) checkManager(context, id)
    if (!known.members.some(member => member.id === memberId)) throw context.refuse('NOT_A_MEMBER')
    return dropMember(context, known, memberId)
  },

  get({ id }, { store, userId, refuse }) {
    const known = projectOf(store, userId, id, 'read')
    if (!known) throw refuse('NOT_FOUND')
    return shownProject(store, known)
  },

  list: (_, { store, userId }) =>
    newestFirst(
      [...projects(store).values()]
        .filter(({ id }) => projectOf(store, userId, id, 'read'))
        .map(known => shownProject(store, known)),
    ),

  retire({ id }, context) {
    const known = ownProject(context, id)
    checkManager(context, id)
    return known.state === 'archived' ? known : changeProject(context, known, { state: 'archived' })
  },

  remove({ id }, context) {
    const { store, refuse, emit, publish } = context
    const known = projects(store).get(id)
    if (!known) return { removed: 0 }
    checkManager(context, id)
    if (known.state !== 'archived') throw refuse('NOT_ENDED')
    projects(store).remove(id)
    giveBack(context, `project:${id}`)
    emit('removed', { id })
    // Nobody may follow the project any more.
    for (const { id: memberId } of known.members) {
      publish(project, 'left', { projectId: id, memberId, project: { ...known, members: [] } })
    }
    return { removed: 1 }
  },

  sync: feedOnly,
  end: feedOnly,
  known: feedOnly,

  saveTemplate: templates.create(({ description = '' }: Partial<ProjectTemplate>) => ({ description })),
  getTemplate: templateFor,
  listTemplates: templates.list,

  deleteTemplate(on, context) {
    templateFor(on, context)
    return templates.remove(on, context)
  },
})

/** One whose name and members are kept here. */
function changeable(context: Caller<'NOT_FOUND' | 'MANAGED_ELSEWHERE'>, id: string): Project {
  const known = ownProject(context, id)
  if (known.source === 'feed') throw context.refuse('MANAGED_ELSEWHERE')
  return known
}

function checkManager({ store, userId }: Caller<never>, id: string) {
  if (!managesProject(store, userId, id)) throw notAllowed()
}

/** One that the caller may change. */
function ownProject({ store, userId, refuse }: Caller, id: string): Project {
  if (!projectOf(store, userId, id, 'read')) throw refuse('NOT_FOUND')
  const known = projectOf(store, userId, id, 'write')
  if (!known) throw notAllowed()
  return known
}

function templateFor(on: object, context: AnyCaller & Caller<'TEMPLATE_NOT_FOUND'>): ProjectTemplate {
  const known = templates.getIfAny(on, context)
  if (!known) throw context.refuse('TEMPLATE_NOT_FOUND')
  return known
}
