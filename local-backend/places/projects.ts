import { project as contract } from '#modules/project/contract.ts'
import type { Project } from '#modules/project/data.ts'
import type { Change } from '../server/change.ts'
import type { Store } from '../server/store.ts'
import { letCardGo, walletOf } from './wallets.ts'

export const projects = (store: Store) => store.table<Project>('projects')

type Member = Project['members'][number]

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

/** Gives somebody rights in a project, in place of those they had. */
export function putMember(change: Change, known: Project, member: Member): Project {
  const others = known.members.filter(({ id }) => id !== member.id)
  const project = changeProject(change, known, { members: [...others, member] })
  change.publish(contract, 'joined', { projectId: known.id, memberId: member.id, project })
  return project
}

export function dropMember(change: Change, known: Project, memberId: string): Project {
  const project = changeProject(change, known, { members: known.members.filter(({ id }) => id !== memberId) })
  change.publish(contract, 'left', { projectId: known.id, memberId, project })
  change.revoke(memberId, `projects:${known.id}`)
  const { id: walletId, cardOf } = walletOf(change.store, `project:${known.id}`)
  if (cardOf === memberId) letCardGo(change, walletId)
  return project
}

/** Lets somebody work in a project. Nothing happens for a channel that has none. */
export function joinProject(change: Change, id: string, member: Pick<Member, 'id' | 'kind'>) {
  const known = projects(change.store).get(id)
  if (known?.members.every(other => other.id !== member.id)) {
    putMember(change, known, { ...member, rights: ['read', 'write'] })
  }
}

export function leaveProject(change: Change, id: string, memberId: string) {
  const known = projects(change.store).get(id)
  if (known?.members.some(member => member.id === memberId)) dropMember(change, known, memberId)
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
