import { parseRepositoryKey } from '#modules/git-host/repository-key.ts'
import { type LinkedRepository, type ProjectLinks, projectLinks } from '../data/project-links.ts'
import { environmentRules } from '../environment/environment-rules.ts'
import { usePendingRepositoryLink } from '../repositories/pending-repository-links.ts'
import { useMirrorRelink } from '../repositories/use-mirror-relink.ts'
import { useProjectEnvironment } from '../repositories/use-project-environment.ts'
import { type RepositoryMirror, useRepositoryMirror } from '../repositories/use-repository-mirror.ts'
import { otherRepositories } from '../repository-picker/repository-rules.ts'

/** What a project's threads work on. Repositories are told by their full names. */
export type ProjectCode = {
  readonly links: ProjectLinks
  readonly mirror: RepositoryMirror
  /** The one that the project's own code is kept in step with. */
  readonly mirrored?: string
  readonly linked?: LinkedRepository
  readonly others: readonly string[]
  /** On its way. */
  readonly linking?: string
}

export function useProjectCode(projectId: string, serverId: string | undefined, canManage: boolean): ProjectCode {
  const mirror = useRepositoryMirror(projectId)
  const links = useProjectLinks(serverId, projectId)
  const linking = usePendingRepositoryLink(projectId)
  const mirrored = mirror.record && parseRepositoryKey(mirror.record.theirs)?.name
  const { linked, repositories } = links
  useMirrorRelink({ linked: links.ready ? linked : undefined, mirrored, canManage, link: name => links.link(name) })
  return {
    links,
    mirror,
    mirrored,
    linked: mirrored === undefined ? repositories.primary : { fullName: mirrored, current: true },
    others: mirrored === undefined ? repositories.repos : otherRepositories(linked, mirrored),
    linking,
  }
}

const useProjectLinks = (serverId: string | undefined, projectId: string): ProjectLinks =>
  projectLinks(useProjectEnvironment(projectId), environmentRules, serverId)
