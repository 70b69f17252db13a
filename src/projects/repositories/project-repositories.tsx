import type { ReactNode } from 'react'
import { MwIcon } from '#design/icons/icon.tsx'
import { MwStack } from '#design/layout/stacks.tsx'
import { MutedText } from '#design/type/text.tsx'
import {
  SectionCard,
  SectionCardBody,
  SectionCardHeader,
  SectionCardIcon,
  SectionCardLine,
  SectionCardTitle,
} from '../rows/section-card.tsx'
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
      <MutedText>What this project’s threads start with.</MutedText>
      <SectionCard defaultOpen>
        <SectionCardHeader>
          <SectionCardIcon>
            <MwIcon name="repository" />
          </SectionCardIcon>
          <SectionCardTitle>Repositories</SectionCardTitle>
          <SectionCardLine>Code that threads fetch when work needs it.</SectionCardLine>
        </SectionCardHeader>
        <SectionCardBody>
          <RepositoryList {...list} {...(!canManage && withoutManaging)} />
        </SectionCardBody>
      </SectionCard>
      {issueSync}
    </MwStack>
  )
}

const withoutManaging = { onChoose: undefined, onAdd: undefined, onPrimary: undefined }
