import { project as contract } from '#modules/project/contract.ts'
import type { Project } from '#modules/project/data.ts'
import type { Change } from '../server/change.ts'
import type { Store } from '../server/store.ts'

export const projects = (store: Store) => store.table<Project>('projects')

type Right = Project['members'][number]['rights'][number]

/** The project, if the person has the right in it. */
export function projectOf(store: Store, userId: string, id: string, right: Right): Project | undefined {
  const project = projects(store).get(id)
  return project?.members.some(member => member.id === userId && member.rights.includes(right)) ? project : undefined
}

/** A project has the id of the channel in which people talk about it. */
export function addProject(
  { store, now, publish }: Change,
  { id, name, members }: Pick<Project, 'id' | 'name' | 'members'>,
): Project {
  const [maker] = members
  const made: Project = {
    id,
    name,
    slug: slugOf(name),
    state: 'active',
    source: 'module',
    members,
    version: 1,
    createdBy: maker?.id ?? '',
    createdAt: now,
    updatedAt: now,
  }
  projects(store).put(id, made)
  publish(contract, 'created', made)
  for (const member of members) publish(contract, 'joined', { projectId: id, memberId: member.id, project: made })
  return made
}

export function changeProject({ store, now, publish }: Change, known: Project, fields: Partial<Project>): Project {
  const changed = { ...known, ...fields, version: known.version + 1, updatedAt: now }
  projects(store).put(known.id, changed)
  publish(contract, 'updated', changed)
  return changed
}

type Newcomer = Pick<Project['members'][number], 'id' | 'kind'>

/** Lets somebody work in a project. Nothing happens for a channel that has none. */
export function joinProject(change: Change, id: string, member: Newcomer) {
  const known = projects(change.store).get(id)
  if (!known || known.members.some(other => other.id === member.id)) return
  const members = [...known.members, { ...member, rights: ['read' as const, 'write' as const] }]
  const project = changeProject(change, known, { members })
  change.publish(contract, 'joined', { projectId: id, memberId: member.id, project })
}

export function leaveProject(change: Change, id: string, memberId: string) {
  const known = projects(change.store).get(id)
  if (!known?.members.some(member => member.id === memberId)) return
  const project = changeProject(change, known, { members: known.members.filter(member => member.id !== memberId) })
  change.publish(contract, 'left', { projectId: id, memberId, project })
  change.revoke(memberId, `projects:${id}`)
}

const slugOf = (name: string) =>
  name
    .normalize('NFKD')
    .replace(/\p{M}/gu, '')
    .toLowerCase()
    .replace(/[^a-z0-9]+/g, '-')
    .replace(/^-|-$/g, '')
    .slice(0, 60)
    .replace(/-$/, '') || 'project'
