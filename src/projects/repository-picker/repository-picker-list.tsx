import * as stylex from '@stylexjs/stylex'
import { useId, useState, useSyncExternalStore } from 'react'
import { QuietButton } from '#design/button/button.tsx'
import { LinkButton } from '#design/button/link-button.tsx'
import { Input } from '#design/fields/input.tsx'
import { MwIcon } from '#design/icons/icon.tsx'
import { MwItemGroup } from '#design/items/item-list.tsx'
import { Item, ItemIcon, MwItemActions, MwItemContent, MwItemDescription, MwItemTitle } from '#design/items/item.tsx'
import { MwRow, MwStack } from '#design/layout/stacks.tsx'
import { visuallyHidden } from '#design/type/text-styles.ts'
import { Meta, Note, Text } from '#design/type/text.tsx'
import { ButtonRoot } from '#kit/controls/button/button-root.tsx'
import { isSameRepository } from '../data/project-links.ts'
import { newProjectWords } from '../rows/project-words.ts'
import { shortRepositoryName } from '../rows/work-rows.ts'
import type { GitHubConnection, GitHubRepositoryChoice } from './github-connection.ts'
import { GitHubConnectionDialog } from './github-connection-dialog.tsx'
import { GitHubConnectionState } from './github-connection-state.tsx'

type RepositoryPickerListProps = {
  readonly github: GitHubConnection
  /** Their full names. They can't be picked again. */
  readonly alreadyAdded: readonly string[]
  readonly selectedId?: number
  readonly disabled?: boolean
  readonly onSelect: (repository: GitHubRepositoryChoice) => void
}

/** The repositories that a server's connection reaches. */
export function RepositoryPickerList(props: RepositoryPickerListProps) {
  const { github, alreadyAdded, selectedId, disabled = false, onSelect } = props
  const snapshot = useSyncExternalStore(github.subscribe, github.getSnapshot)
  const [search, setSearch] = useState('')
  const [isManaging, setManaging] = useState(false)
  if (snapshot.phase !== 'ready') return <GitHubConnectionState github={github} snapshot={snapshot} />

  const query = search.trim().toLowerCase()
  const found = snapshot.repositories.filter(({ fullName }) => fullName.toLowerCase().includes(query))
  return (
    <MwStack gap={3}>
      <MwRow gap={2} justify="between">
        <MwRow gap={2}>
          <MwIcon name="branch" size="small" />
          <Text variant="label">{snapshot.organization}</Text>
          <Meta>Connected through this server</Meta>
        </MwRow>
        <LinkButton disabled={disabled} onClick={github.serverSettings ?? (() => setManaging(true))}>
          Manage GitHub access
        </LinkButton>
      </MwRow>
      <Input
        type="search"
        autoFocus
        data-repository-search=""
        aria-label="Search repositories"
        placeholder={newProjectWords.searchPlaceholder}
        disabled={disabled}
        value={search}
        onValueChange={setSearch}
      />
      {found.length > 0 ? (
        <MwItemGroup variant="bordered" aria-label="Available repositories">
          {found.map(repository => (
            <RepositoryRow
              key={repository.id}
              repository={repository}
              isSelected={repository.id === selectedId}
              isAdded={alreadyAdded.some(name => isSameRepository(name, repository.fullName))}
              disabled={disabled}
              onSelect={() => onSelect(repository)}
            />
          ))}
        </MwItemGroup>
      ) : (
        <Note>
          {query
            ? 'No repositories match your search.'
            : 'No repositories are available. Update repository access on GitHub, then refresh.'}
        </Note>
      )}
      <MwRow gap={2} justify="between" wrap={false}>
        <Meta>Access changes apply to other projects in this server too.</Meta>
        <MwRow gap={1} wrap={false}>
          {snapshot.managementURL && (
            <QuietButton render={<a href={snapshot.managementURL} target="_blank" rel="noopener noreferrer" />}>
              Manage repository access
            </QuietButton>
          )}
          <QuietButton disabled={disabled} onClick={() => void github.refresh()}>
            Refresh
          </QuietButton>
        </MwRow>
      </MwRow>
      {isManaging && <GitHubConnectionDialog github={github} onClose={() => setManaging(false)} />}
    </MwStack>
  )
}

type RepositoryRowProps = {
  readonly repository: GitHubRepositoryChoice
  readonly isSelected: boolean
  readonly isAdded: boolean
  readonly disabled: boolean
  readonly onSelect: () => void
}

function RepositoryRow({ repository, isSelected, isAdded, disabled, onSelect }: RepositoryRowProps) {
  const remarks = useId()
  return (
    <Item
      interactive
      selected={isSelected}
      aria-describedby={remarks}
      render={<ButtonRoot aria-pressed={isSelected} disabled={disabled || isAdded} onClick={onSelect} />}
    >
      <span {...stylex.props(visuallyHidden)}>{newProjectWords.select(repository.fullName)}</span>
      <ItemIcon name="repository" />
      <MwItemContent aria-hidden="true">
        <MwItemTitle>{shortRepositoryName(repository.fullName)}</MwItemTitle>
        <MwItemDescription>{repository.fullName.split('/')[0]}</MwItemDescription>
      </MwItemContent>
      <MwItemActions id={remarks} aria-hidden="true">
        {isAdded && 'Already added'}
        {repository.private && (
          <MwIcon name="lock" size="small" role="img" aria-hidden={undefined} aria-label="Private repository" />
        )}
        {isSelected && <MwIcon name="check" size="small" />}
      </MwItemActions>
    </Item>
  )
}
