import { useState } from 'react'
import { isSameRepository } from '../data/project-links.ts'
import { ChangeRepository } from '../repositories/change-repository.tsx'
import { applyRepositoryChoice } from '../repositories/link-repository.ts'
import type { GitHubConnection } from '../repository-picker/github-connection.ts'
import { RepositoryPickerDialog } from '../repository-picker/repository-picker-dialog.tsx'
import { mirrorChoice, type RepositoryChoice } from '../repository-picker/repository-rules.ts'
import { shortRepositoryName } from '../rows/work-rows.ts'
import type { ProjectCode } from './use-project-code.ts'

type RepositoryLinkingProps = {
  readonly code: ProjectCode
  readonly serverId?: string
  readonly github: GitHubConnection
  /** The repository takes the place of the one that is linked, or comes beside it. */
  readonly mode: 'link' | 'add'
  readonly onClose: () => void
}

/** Lets a person choose a repository, and does with the project's code what they want. */
export function RepositoryLinking({ code, serverId, github, mode, onClose }: RepositoryLinkingProps) {
  const { links, mirror, mirrored, others } = code
  const [change, setChange] = useState<{ readonly from: string; readonly to: string }>()
  /** The one that gives way stays the same, whatever somebody else makes the primary one meanwhile. */
  const [replaced, setReplaced] = useState(code.linked)
  if (!replaced && code.linked) setReplaced(code.linked)
  const isAdding = mode === 'add'
  const linked = isAdding ? code.linked : replaced
  const isFirst = !isAdding && linked === undefined
  /** Of one that is linked already, nothing else is left to choose. */
  const isAsking = isFirst ? links.ownCode || !links.ready : !isAdding && mirrored === undefined
  const onGitHub = (name: string) => ({ name, ...(serverId && { via: serverId }) })

  const choose = async (name: string, choice: RepositoryChoice | undefined) => {
    if (mirrored !== undefined && !isAdding) {
      if (isSameRepository(mirrored, name)) await mirror.sync()
      else setChange({ from: mirrored, to: name })
      return
    }
    const isKept = choice === 'mirror' || (isFirst && !isAsking)
    const link = () => (isAdding ? links.add(name, linked?.fullName) : links.link(name, linked?.fullName))
    await applyRepositoryChoice({ link, keepInStep: () => mirror.link(onGitHub(name)) }, isKept ? 'mirror' : 'start')
  }
  if (change) {
    return (
      <ChangeRepository
        {...change}
        onChange={async () => {
          if (mirror.record) await mirror.unlink() // a second try finds it unlinked
          await links.link(change.to, change.from)
        }}
        onClose={onClose}
      />
    )
  }
  return (
    <RepositoryPickerDialog
      github={github}
      ownCode={links.ownCode}
      additional={isAdding}
      alreadyAdded={isAdding ? [...(linked ? [linked.fullName] : []), ...others] : undefined}
      current={isAdding ? undefined : linked?.fullName}
      ask={isAsking ? mirrorChoice : undefined}
      hasCode={name => mirror.hasCode(onGitHub(name))}
      note={
        isAdding && mirrored !== undefined
          ? `This project’s code stays in step with ${shortRepositoryName(mirrored)}. This repository is linked beside it.`
          : undefined
      }
      onSelect={({ fullName }, choice) => choose(fullName, choice)}
      onClose={onClose}
    />
  )
}
