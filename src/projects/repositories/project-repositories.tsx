import type { ReactNode } from 'react'
import { MwStack } from '#design/layout/stacks.tsx'
import { Text } from '#design/type/text.tsx'
import { CollapsibleSection } from '../rows/collapsible-section.tsx'
import { RepositoryList, type RepositoryListProps } from './repository-list.tsx'

type ProjectRepositoriesProps = RepositoryListProps & {
  /** The viewer may link and change repositories. */
  readonly canManage: boolean
  readonly issueSync?: ReactNode
}

/** What a project's threads start with, in its settings. */
export function ProjectRepositories({ canManage, issueSync, ...list }: ProjectRepositoriesProps) {
  return (
    <MwStack as="section" aria-label="Project repositories" tabIndex={-1} gap={4}>
      <Text muted>What this project’s threads start with.</Text>
      <CollapsibleSection label="Repositories" icon="repository">
        <MwStack gap={3}>
          <Text variant="metadata" muted>
            Code that threads fetch when work needs it.
          </Text>
          <RepositoryList {...list} {...(!canManage && withoutManaging)} />
        </MwStack>
      </CollapsibleSection>
      {issueSync}
    </MwStack>
  )
}

const withoutManaging = { onChoose: undefined, onAdd: undefined, onPrimary: undefined }
